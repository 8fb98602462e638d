#include "engine/base/assets.h"
#include "engine/physics/navigation.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/entity_list.h"
#include "game/level/trap_hazard.h"
#include "game/run/board_builder.h"
#include "game/run/level_controller.h"
#include "tests/game/win_room.h"
#include "tests/test_world.h"

namespace {
// Somebody stands far away, and does nothing. In the first chapter, traps deal 40.
class TrapTest : public testing::Test {
protected:
    TrapTest() { world.Run(0.1s); }

    void Enter(const std::string& map, bool mirrored = false) {
        Service<Assets>().Add(
            "tables/rooms.json",
            fmt::format(R"({{ "1": {{ "map": "{}", "mirrored": {}, "layout": 1, "bossGroups": [[1, 0, 0]] }} }})", map,
                        mirrored));
        DataTable<RoomConfig>::Load("rooms");
        LevelController::get_Instance().NextRoom();
        BoardBuilder::get_Instance().monstersStandStill = true;
        Unit& monster = *EntityList::get_Instance().units.at(0);
        monster.SetHp(monster.maxHp = 1'000'000);
        Hero().hitCooldown = 0;
        Hero().SetHp(Hero().maxHp = 1000);
    }
    // The farthest line is the first, as in the map.
    void StandAt(int line, int column) { Hero().transform.SetPosition(BoardBuilder::CellToWorld({16 - line, column})); }
    int Lost() const { return Hero().maxHp - Hero().hp; }

    TestWorld world{"scenes/run.json"};
};
}

TEST_F(TrapTest, NeedlesHurtWhoeverStandsOnThemInTheirRhythm) {
    Enter("needle_beds");
    StandAt(4, 2);  // on nine of them
    std::vector<int> hits;
    for (int frame = 0; frame < 500; ++frame) {
        const int before = Lost();
        world.Run(0.02s);
        if (Lost() == before) continue;
        hits.push_back(frame * 2);
        EXPECT_EQ(Lost() - before, 40);
    }
    ASSERT_EQ(hits.size(), 3u);
    EXPECT_GT(hits[0], 200);  // they have told it first
    EXPECT_NEAR(hits[1] - hits[0], 320, 2);
    EXPECT_NEAR(hits[2] - hits[1], 320, 2);
}

TEST_F(TrapTest, SomeGainsSoftenThem) {
    Enter("wax_puddles");
    const auto touch = [&] {
        Hero().SetHp(Hero().maxHp);
        StandAt(4, 5);
        world.Run(0.1s);
        const int lost = Lost();
        StandAt(14, 5);
        world.Run(3s);
        return lost;
    };
    EXPECT_EQ(touch(), 40);
    ItemEffects::Apply(504);
    EXPECT_EQ(touch(), 20);
    PlayerSkillSet::Add(2003);
    EXPECT_EQ(touch(), 10);
}

TEST_F(TrapTest, LogsAndTrainsTurnRoundAtTheWalls) {
    for (const std::string map : {"log_slide", "train_crossing"})
        for (const bool mirrored : {false, true}) {
            Enter(map, mirrored);
            const auto trap = BoardBuilder::get_Instance().gameObject.GetInChildren<TrapHazard>();
            std::vector<float> turns;
            const float start = trap->transform.Position().x;
            EXPECT_EQ(std::abs(start), 10);
            float before = start, way = 0;
            for (int frame = 0; frame < 550; ++frame) {
                world.Run(0.02s);
                const float now = trap->transform.Position().x;
                if ((now - before) * way < 0) turns.push_back(std::round(before));
                way = now - before, before = now;
            }
            EXPECT_EQ(turns, (std::vector{-start, start})) << map;
        }
}

TEST_F(TrapTest, AllRestWhenNobodyIsLeftToFight) {
    Enter("needle_beds");
    world.Run(2.5s);
    const GameObject& board = BoardBuilder::get_Instance().gameObject;
    const auto isOut = [&] { return board.GetInChildren<TrapHazard>()->gameObject.IsActive(); };
    EXPECT_TRUE(isOut());
    WinRoom();
    EXPECT_FALSE(isOut());
    world.Run(2.5s);
    EXPECT_FALSE(isOut());

    Enter("log_slide");
    world.Run(1s);
    WinRoom();
    world.Run(6s);
    EXPECT_EQ(std::abs(BoardBuilder::get_Instance().gameObject.GetInChildren<TrapHazard>()->transform.Position().x),
              10);
}

TEST_F(TrapTest, WhoFallsIsHurtAndStandsBesideThePit) {
    Enter("pits_in_the_ice");
    const NavBoard& board = Service<NavBoard>();
    StandAt(12, 3);
    EXPECT_FALSE(board.IsFree(Hero().transform.Position()));  // monsters walk round it
    world.Run(0.1s);
    EXPECT_EQ(Lost(), 300);
    world.Run(0.5s);
    EXPECT_TRUE(board.IsFree(Hero().transform.Position()));
    EXPECT_LT(glm::distance(Hero().transform.Position(), BoardBuilder::CellToWorld({4, 3})), 5);
    EXPECT_EQ(Hero().transform.localScale, Vec3(1));
    StandAt(12, 3);  // the player still steers ahead
    world.Run(0.5s);
    EXPECT_EQ(Lost(), 300);
    EXPECT_TRUE(Hero().hitCollider->IsActive()) << "or no gate lets him out";
}

TEST_F(TrapTest, TheRunMayEndWhileHeFalls) {
    Enter("pits_in_the_ice");
    StandAt(12, 3);
    world.Run(0.1s);
    Service<Scene>().Load("scenes/stage.json");
    world.Run(1s);
    EXPECT_EQ(world.Log(), "");
}
