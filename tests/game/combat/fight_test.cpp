#include "app/simple_player.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/units/entity_list.h"
#include "game/run/level_controller.h"
#include "tests/game/win_room.h"
#include "tests/test_world.h"

#include <fmt/format.h>

namespace {
// The game's own first fight.
class Fight : public TestWorld {
public:
    explicit Fight(std::uint64_t seed, SimplePlayer::Habit habit = SimplePlayer::Habit::Shoots, int room = 1)
        : TestWorld("scenes/run.json", seed),
          player(*this, habit) {
        Run(0.02s);
        LevelController::get_Instance().level = room - 1;
        LevelController::get_Instance().NextRoom();
    }

    int PlayUntilCleared(int longest) {  // seconds
        int seconds = 0;
        while (!LevelController::get_Instance().roomFinished && seconds < longest) player.Play(1s), ++seconds;
        return seconds;
    }
    std::string Everything() {  // that could be different in another run
        std::string state;
        Root();
        for (const auto& each : EntityList::get_Instance().units) {
            const Vec3 place = each->transform.Position();
            state += fmt::format("{} {} {} {}; ", each->gameObject.name, each->hp, place.x, place.z);
        }
        const Vec3 hero = Hero().transform.Position();
        return state + fmt::format("hero {} {} {}", Hero().hp, hero.x, hero.z);
    }

    SimplePlayer player;
};
}

TEST(FightTest, ASimplePlayerClearsTheRoomAndGoesOn) {
    for (const std::uint64_t seed : {1, 2, 3, 4, 5}) {
        Fight fight(seed);
        const int seconds = fight.PlayUntilCleared(60);
        EXPECT_TRUE(LevelController::get_Instance().roomFinished) << "seed " << seed << ": " << fight.Everything();
        EXPECT_GT(seconds, 5) << "seed " << seed << ": too easy";
        EXPECT_FALSE(Hero().dead) << "seed " << seed;
        fight.player.Play(8s);
        EXPECT_EQ(LevelController::get_Instance().level, 2) << "seed " << seed;
    }
}

TEST(FightTest, ASimplePlayerGetsUpAgainAndFindsTheGate) {
    Fight fight(1);
    do fight.player.Play(0.1s);
    while (!Hero().moving);
    Hero().canSurviveLethal = false, Hero().dodgeChance = 0;
    Hero().TakeHit({.amount = 10000});
    ASSERT_TRUE(Hero().dead);
    fight.player.Play(1.5s);
    EXPECT_FALSE(Hero().dead);

    WinRoom();
    Hero().transform.SetPosition({-1.02f, 0, 38.16f});  // beside the way out
    fight.player.Play(3s);
    EXPECT_EQ(LevelController::get_Instance().level, 2);
}

TEST(FightTest, WhoMovesLosesLeast) {
    const auto lost = [](SimplePlayer::Habit habit) {
        float sum = 0;
        for (const std::uint64_t seed : {1, 2, 3, 4, 5, 6}) {
            Fight fight(seed, habit, 8);  // the first rooms are easy
            fight.PlayUntilCleared(15);
            sum += 1 - Hero().HealthShare();
        }
        return sum;
    };
    const float stands = lost(SimplePlayer::Habit::Stands);
    EXPECT_LT(lost(SimplePlayer::Habit::Shoots), stands);
    EXPECT_LT(lost(SimplePlayer::Habit::Flees), stands);
}

TEST(FightTest, TheSameSeedGivesTheSameFight) {
    Fight one(7), other(7);
    for (int i = 0; i < 20; ++i) {
        one.player.Play(1s);
        other.player.Play(1s);
        ASSERT_EQ(one.Everything(), other.Everything()) << "after " << i << " s";
    }
}
