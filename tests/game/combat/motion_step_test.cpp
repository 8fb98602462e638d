#include "game/combat/hero/motion_step.h"
#include "tests/game/combat/hero_world.h"

TEST(MotionStep, SlidesOutWhileTheHeroWalks) {
    HeroWorld world;
    GameObject& orbs = world.SpawnJson(R"({ "children": {
        "left": { "position": [-2, 0, 0], "MotionStep": { "innerLimit": 1.95, "outerLimit": 2.95, "sweepLimit": 5, "sweepDuration": 1 } },
        "right": { "position": [2, 0, 0], "MotionStep": { "innerLimit": 1.95, "outerLimit": 2.95, "invert": true } },
        "middle": { "MotionStep": {} },
        "still": { "position": [2, 0, 0], "MotionStep": {} }
    } })");
    const auto x = [&](const char* orb) { return orbs.Find(orb)->transform.localPosition.x; };
    for (const char* each : {"left", "right", "middle"})
        orbs.Find(each)->Get<MotionStep>()->Apply(StatusId::None, world.hero, 10);
    orbs.Find("still")->Get<MotionStep>()->Apply(StatusId::None, world.hero, 10, MotionStep::Mode::Still);
    const auto run = [&](bool walks, std::chrono::duration<double> time) {
        for (; time > 0s; time -= 0.02s) {
            world.hero.moving = walks;
            world.Run(0.02s);
        }
    };
    world.hero.driver->SetEnabled(false);
    run(true, 1s);
    EXPECT_NEAR(x("left"), -3, 0.06f);
    EXPECT_NEAR(x("right"), 1.9f, 0.06f);
    run(false, 1s);
    EXPECT_NEAR(x("left"), -1.9f, 0.06f);
    EXPECT_NEAR(x("right"), 3, 0.06f);
    EXPECT_EQ(x("middle"), 0);
    EXPECT_EQ(x("still"), 2);

    orbs.Find("left")->Get<MotionStep>()->StartSweep();
    run(false, 0.5s);
    EXPECT_NEAR(x("left"), -5, 0.2f);
    run(false, 0.6s);
    EXPECT_NEAR(x("left"), -1.95f, 0.15f);
}

TEST(MotionStep, HurtsWhomItTouches) {
    HeroWorld world;
    world.hero.stats.statusFactors.clear();
    const Monster& monster = world.AddMonster({0, 0, 6});
    world.Run(0.2s);
    GameObject& orb = world.Spawn("prefabs/heroes/orbs/frost.json");
    orb.Get<MotionStep>()->Apply(StatusId::Frost, world.hero, 10, MotionStep::Mode::Still);
    orb.transform.SetPosition(monster.transform.Position() + Vec3(0, 1, 0));
    world.Run(0.04s);
    EXPECT_TRUE(monster.HasStatus(EffectKind::Frost));
    EXPECT_LE(monster.hp, 1000 - 10);
}

TEST(MotionStep, OnlyThoseThatCircleCountOnceAtATime) {
    using Mode = MotionStep::Mode;
    for (const auto& [mode, hits] : {std::pair(Mode::Slides, 1), std::pair(Mode::Still, 2)}) {
        HeroWorld world;
        const Monster& monster = world.AddMonster({0, 0, 6});
        world.Run(0.2s);
        for (int i = 0; i < 2; ++i) {
            GameObject& orb = world.Spawn("prefabs/heroes/orbs/poison.json");
            orb.Get<MotionStep>()->Apply(StatusId::Poison, world.hero, 100, mode);
            orb.transform.SetPosition(monster.transform.Position() + Vec3(0, 1, 0));
            world.Run(0.04s);
        }
        EXPECT_NEAR(1000 - monster.hp, 100 * hits, 30);
    }
}

TEST(HeroOrbs, CircleRoundHimAndCatchShots) {
    HeroWorld world;
    const auto count = [&](const char* pair) {
        const auto& pairs = world.hero.gameObject.Find("Orbits")->Children();
        return std::ranges::count_if(pairs, [&](const auto& each) { return each->IsActive() && each->name == pair; });
    };
    ItemEffects::Apply(14);
    ItemEffects::Apply(1009);
    EXPECT_EQ(count("orbit/Poison"), 1);
    EXPECT_EQ(count("orbit/Lightning"), 1);
    ItemEffects::Remove(14);
    EXPECT_EQ(count("orbit/Poison"), 0);
    EXPECT_EQ(count("orbit/Lightning"), 1);

    const auto shot = Fire("orb", {.place = world.hero.transform.Position() + Vec3(0, 1, 12), .speed = 1});
    ItemEffects::Apply(1011);
    const GameObject& shield = *world.hero.gameObject.FindBelow("orbit/None")->Find("Left");
    world.Run(0.02s);
    EXPECT_TRUE(shot->IsActive());
    shot->transform.SetPosition(shield.transform.Position());
    world.Run(0.04s);
    EXPECT_FALSE(shot->IsActive());
}
