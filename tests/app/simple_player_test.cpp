#include "app/simple_player.h"
#include "game/combat/hero/player_controller.h"
#include "game/level/run_end.h"
#include "game/run/game_root.h"
#include "tests/test_world.h"

TEST(SimplePlayerTest, PlaysAWholeRunAndBeginsAnother) {
    TestWorld world("scenes/run.json", 3);
    world.Run(0.02s);
    SimplePlayer player(world);
    GameRoot::get_Instance().revivesLeft = 0;
    Hero().stats.maxHpBase = 150;  // so that it doesn't take long
    Hero().RefreshHp();
    const RunResult& run = OnDemand<RunEnd>().last;
    for (int seconds = 0; run.heroKind == 0 && seconds < 1200; ++seconds) player.Play(1s);
    EXPECT_GE(run.level, 2);
    EXPECT_GT(run.gains.runCoins, 0);
    EXPECT_FALSE(run.abilities.empty());

    const Ref<PlayerController>& hero = GameRoot::get_Instance().hero;
    for (int i = 0; hero && i < 200; ++i) player.Play(100ms);
    EXPECT_EQ(Service<Scene>().current, "scenes/home.json");
    for (int i = 0; !hero && i < 600; ++i) player.Play(100ms);
    EXPECT_FALSE(Hero().dead);
    EXPECT_EQ(Hero().experience.runCoins, 0);
}
