/*
 * Lets SimplePlayer steer the hero in simulated time, so that long play needs no input. One test
 * goes from a run through its end and the home scene into the next run. The other counts how often
 * a special attack comes off for heroes who have to walk for it.
 */
#include "app/simple_player.h"
#include "engine/motion/animator.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/entity_list.h"
#include "game/level/run_end.h"
#include "game/run/game_root.h"
#include "tests/test_world.h"

#include <fmt/format.h>

TEST(SimplePlayerTest, PlaysAWholeRunAndBeginsAnother) {
    TestWorld world("scenes/run.json", 3);
    world.Run(0.02s);
    SimplePlayer player(world);
    GameRoot::get_Instance().revivesLeft = 0;
    Hero().stats.maxHpBase = 150;  // so that it doesn't take long
    Hero().RefreshHp();
    const RunResult& run = OnDemand<RunEnd>().last;
    // heroKind stays 0 until a run has ended. The limit of 1200 simulated seconds keeps the test
    // from going on forever.
    for (int seconds = 0; run.heroKind == 0 && seconds < 1200; ++seconds) player.Play(1s);
    EXPECT_GE(run.level, 2);
    EXPECT_GT(run.gains.runCoins, 0);
    EXPECT_FALSE(run.abilities.empty());

    // A reference to the field itself, so it sees the old hero go and the new one come. The first
    // wait lasts at most 20 seconds, the second 60.
    const Ref<PlayerController>& hero = GameRoot::get_Instance().hero;
    for (int i = 0; hero && i < 200; ++i) player.Play(100ms);
    EXPECT_EQ(Service<Scene>().current, "scenes/home.json");
    for (int i = 0; !hero && i < 600; ++i) player.Play(100ms);
    EXPECT_FALSE(Hero().dead);
    EXPECT_EQ(Hero().experience.runCoins, 0);
}

TEST(SimplePlayerTest, WalksForTheAttacksThatNeedIt) {
    constexpr int aimAtAll = 3013, comets = 4010;
    for (const auto& [hero, ability] : {std::pair(HeroId::Smith, aimAtAll), {HeroId::Stargazer, comets}}) {
        TestWorld world("scenes/designer.json");
        world.Play(fmt::format("hero {}; run 0.1", static_cast<int>(hero)));
        Hero().experience.levelCap = 0;  // nothing to choose in between
        ItemEffects::Apply(ability);
        for (const float x : {-6, -3, 0, 3, 6}) EntityList::get_Instance().Spawn(1, {x, 0, 12});
        // The health is filled up after the maximum has grown, so that the targets last 20 times
        // as long.
        for (const Ref<Unit>& each : EntityList::get_Instance().units) each->maxHp *= 20, each->SetHp(each->maxHp);
        int specials = 0;
        Hero().animator->onStateEnter.Add(&Hero(), [&](const Clip& clip) { specials += clip.name == "attack3"; });
        SimplePlayer(world).Play(20s);
        EXPECT_GE(specials, 3) << "hero " << hero;
    }
}
