#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/entity_list.h"
#include "game/run/level_controller.h"
#include "tests/test_world.h"

#include <fmt/format.h>

namespace {
// The game's own first room, played by a simple player: runs in a circle, stands and shoots, runs on.
class Fight : public TestWorld {
public:
    explicit Fight(std::uint64_t seed) : TestWorld("scenes/run.json", seed) {}

    void PlayTurn() {
        constexpr Vec2 ways[] = {{100, 0}, {0, 100}, {-100, 0}, {0, -100}};
        const Vec2 way = ways[turn++ % 4];
        Play(fmt::format("press 360 300; drag {} {} 0.1; run 0.5; release; run 1", 360 + way.x, 300 + way.y));
    }
    std::string Everything() {  // that could be different in another run
        std::string state;
        Root();
        for (const auto& each : EntityList::get_Instance().units) {
            const Vec3 place = each->transform.Position();
            state += fmt::format("{} {} {} {}; ", each->row->id, each->hp, place.x, place.z);
        }
        const Vec3 hero = Hero().transform.Position();
        return state + fmt::format("hero {} {} {}", Hero().hp, hero.x, hero.z);
    }

private:
    int turn = 0;
};
}

TEST(FightTest, ASimplePlayerClearsTheRoom) {
    for (const std::uint64_t seed : {1, 2, 3, 4, 5}) {
        Fight fight(seed);
        int turns = 0;
        while (!LevelController::get_Instance().roomFinished && turns < 40) fight.PlayTurn(), ++turns;
        EXPECT_TRUE(LevelController::get_Instance().roomFinished) << "seed " << seed << ": " << fight.Everything();
        EXPECT_GT(turns, 3) << "seed " << seed << ": too easy";
        EXPECT_FALSE(Hero().dead) << "seed " << seed;
        fight.Run(3s);
        EXPECT_TRUE(LevelController::get_Instance().roomDrops.empty()) << "seed " << seed << ": coins stay away";
    }
}

TEST(FightTest, TheSameSeedGivesTheSameFight) {
    Fight one(7), other(7);
    for (int i = 0; i < 12; ++i) {
        one.PlayTurn();
        other.PlayTurn();
        ASSERT_EQ(one.Everything(), other.Everything()) << "after turn " << i;
    }
}
