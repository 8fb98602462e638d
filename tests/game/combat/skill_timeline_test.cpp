#include "game/combat/units/skill_timeline.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/units/action_text.h"
#include "tests/test_world.h"

#include <fmt/ranges.h>

static std::string told;
static void Say(Monster&, const std::string& word) { told += word + ' '; }
static void Count(Monster&, int from, int to) { told += fmt::format("{}-{} ", from, to); }
static void List(Monster&, float first, const std::string& action, const std::vector<int>& rest) {
    told += fmt::format("{} {} {} ", first, action, fmt::join(rest, ","));
}

namespace {
class SkillTimelineTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        Type& type = TypeOf<Monster>();
        TypeBuilder<Monster>{type}.Methods<Say, Count>();
        AddTextAction<List>(type);
    }
    std::string Play(int id, std::chrono::duration<double> time) {
        told.clear();
        monster.PlayTimeline(id);
        world.Run(time);
        return told;
    }

    TestWorld world{"scenes/room.json"};
    Monster& monster = *world.SpawnJson(R"({ "Monster": {}, "SphereCollider": {} })").Get<Monster>();
    SkillTimelineLibrary& library = Service<SkillTimelineLibrary>();
};
}

TEST_F(SkillTimelineTest, CallsActionsInTime) {
    library.Read(R"(
        # a comment
        skill 7 0 9.5
        0.5, Say(late)
        0, Say(first)
          0.5, Count(1,2)
        1, List(1.5_[Rotate~90]_3_4_5)
        end
        skill 8 0 1
        0, Say(other)
        end
        skill 9 0 1)");
    EXPECT_EQ(library.Find(7)->maxRange, 9.5f);
    EXPECT_EQ(Play(7, 0.4s), "first ");
    EXPECT_EQ(Play(7, 2s),
              "first late 1-2 late 1-2 1.5 Rotate_90 3,4,5 1.5 Rotate_90 3,4,5 ");  // both plays
    monster.PlayTimeline(7);
    monster.ActorBase::EndAction();
    EXPECT_EQ(Play(8, 2s), "other ");
    EXPECT_EQ(library.Find(9), nullptr);  // it has no end
    world.Log();
}

TEST_F(SkillTimelineTest, ABadLineCostsOneCall) {
    library.Read(
        "0, Say(nowhere)\nskill 1 0\nskill 1 0 9\n0, Say(good)\n0, Shout(x)\nsoon, Say(x)\n0 Say(x)\n0, Say\n"
        "0, Count(1,two)\n0, Count(1)\n0, Say(bye)\nend\nskill 1 0 9\nend");
    EXPECT_EQ(world.Log(),
              "timelines/monsters.txt:1: no skill has begun\n"
              "timelines/monsters.txt:2: expected skill, its id and the range of distances\n"
              "timelines/monsters.txt:5: there is no action Shout\n"
              "timelines/monsters.txt:6: expected a number\n"
              "timelines/monsters.txt:7: expected a time and a call\n"
              "timelines/monsters.txt:8: expected Name(arguments)\n"
              "timelines/monsters.txt:9: expected a whole number\n"
              "timelines/monsters.txt:10: too few arguments\n"
              "timelines/monsters.txt:13: there are two skills 1\n");
    EXPECT_EQ(Play(1, 0.1s), "good bye ");
}
