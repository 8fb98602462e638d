#include "engine/base/assets.h"
#include "engine/frame.h"
#include "engine/physics/physics.h"
#include "engine/scene/prefab.h"
#include "game/combat/hero/names.h"
#include "tests/game/combat/hero_world.h"

TEST(Hero, WalksWhileTheStickIsHeldAndShootsWhenItIsLetGo) {
    HeroWorld world;
    PlayerController& hero = world.hero;
    Monster& monster = world.AddMonster({0, 0, 6});
    const Vec3 start = hero.transform.Position();

    world.Play("press 360 300; drag 460 300; run 0.5");
    EXPECT_TRUE(hero.moving);
    EXPECT_NEAR(hero.transform.Position().x - start.x, 0.6f * hero.moveSpeed, 0.3f);
    EXPECT_EQ(monster.hp, 1000) << "nobody shoots while he walks";

    world.Play("release; run 0.4");
    EXPECT_FALSE(hero.moving);
    EXPECT_EQ(hero.currentTarget.Get(), &monster);
    world.Run(1s);
    EXPECT_LT(monster.hp, 1000);
    const int shots = hero.stats.shotCounter;
    world.Run(7s);
    EXPECT_NEAR(hero.stats.shotCounter - shots, 7 / hero.actionInterval, 1);

    const int fired = hero.stats.shotCounter;
    world.Play("press 360 300; drag 360 400; run 1; release; run 0.1");
    EXPECT_EQ(hero.stats.shotCounter, fired) << "walking breaks off an attack";
}

TEST(Hero, ShootsAsOftenOnAnyDisplay) {
    for (const float rate : {50.0f, 60.0f, 144.0f}) {
        HeroWorld world;
        world.AddMonster({0, 0, 6}, 1'000'000);
        world.Run(1s);
        const int before = world.hero.stats.shotCounter;
        for (int frame = 0; frame < 60 * rate; ++frame) RunFrame(1 / rate);
        EXPECT_NEAR(world.hero.stats.shotCounter - before, 60 / world.hero.actionInterval, 1)
            << rate << " frames a second";
    }
}

// A step ends the attack, and the next one begins at once: nobody shall shoot more often by that.
TEST(Hero, TappingGainsNextToNothing) {
    const auto shots = [](bool taps) {
        HeroWorld world;
        world.AddMonster({0, 0, 6}, 1000000);
        world.Run(1s);
        int& count = world.hero.stats.shotCounter;
        count = 0;
        for (int i = 0, before = 0; i < 1500; ++i) {
            world.Run(0.02s);
            if (taps && std::exchange(before, count) < count) world.Play("press 360 300; run 0.02; release");
        }
        return count;
    };
    EXPECT_LE(shots(true), shots(false) * 1.1f);

    HeroWorld world;
    world.AddMonster({0, 0, 6});
    world.Play("press 360 300; drag 460 300; run 1; release; run 0.3");
    EXPECT_EQ(world.hero.stats.shotCounter, 1) << "yet the first one after a walk comes soon";
}

TEST(Hero, StaysDownUntilHeIsRevived) {
    HeroWorld world;
    PlayerController& hero = world.hero;
    for (const int each : {Abilities::rage, Abilities::deepBreath}) HeroWorld::Own(each);
    hero.canSurviveLethal = false;
    hero.TakeHit({.amount = 10000});
    EXPECT_TRUE(hero.dead);
    EXPECT_EQ(hero.TakeHit({.amount = 5}), 0);

    const Vec3 place = hero.transform.Position();
    world.Sounds();
    hero.Heal(10);  // a heart was on its way
    world.Play("run 13; press 360 300; drag 460 300; run 0.2; release");
    EXPECT_EQ(hero.transform.Position(), place);
    EXPECT_EQ(world.Sounds(), "");
    EXPECT_TRUE(hero.statuses.empty()) << "he does not breathe";
    hero.Revive();
    EXPECT_FALSE(hero.dead);
    EXPECT_EQ(hero.hp, hero.maxHp);
    EXPECT_EQ(hero.attack.current, hero.attack.baseValue) << "his rage has gone";
    EXPECT_EQ(hero.TakeHit({.amount = 50}), 0) << "for two seconds nothing can hurt him";
    world.Run(1.9s);
    EXPECT_EQ(hero.TakeHit({.amount = 50}), 0);
    world.Run(0.2s);
    EXPECT_EQ(hero.TakeHit({.amount = 50}), 50);
}

TEST(Hero, LosesTheControls) {
    HeroWorld world;
    PlayerController& hero = world.hero;
    const auto walked = [&] {
        const float before = hero.transform.Position().x;
        world.Play("press 360 300; drag 460 300; run 0.3; release; run 0.04");
        return hero.transform.Position().x - before;
    };
    EXPECT_GT(walked(), 1);
    hero.ApplyEffect({.kind = EffectKind::Stun, .duration = 0.5f});
    EXPECT_EQ(walked(), 0);
    hero.driver->Hold(HeroDriver::Holder::Exit);
    world.Run(0.3s);
    EXPECT_EQ(walked(), 0) << "the stun has let go, but not the exit";
    hero.driver->Release(HeroDriver::Holder::Exit);
    EXPECT_GT(walked(), 1);
    hero.ApplyEffect({.kind = EffectKind::Confuse, .duration = 0.5f});
    EXPECT_LT(walked(), -1);
    world.Run(0.3s);
    EXPECT_GT(walked(), 1);
}

// Three monsters in a row, the nearest behind an obstacle: each hero has his own choice.
TEST(Hero, ChoosesHisTarget) {
    const struct {
        const char* rule;
        int kind;
        float range;
        int target;  // 0 nearest; -1 none
        int ability = 0;
        bool targetLast = false;
    } cases[] = {
        {"the nearest", 1, 5, 0},
        {"the first in a free line", 2, 60, 1},
        {"the nearest in range", 3, 8, 0},
        {"the farthest in range", 3, 8, 1, 0, true},
        {"nobody out of range", 3, 2, -1},
        {"a free line again", 4, 60, 1},
        {"walls do not matter", 4, 60, 0, Abilities::aimAtNearest},
        {"nor when he is close", 4, 60, 0, Abilities::closeTarget},
        {"whoever he can reach", 5, 5, 0},
        {"or whom he can run to", 5, 2, 1},
    };
    for (const auto& each : cases) {
        HeroWorld world(each.kind);
        PlayerController& hero = world.hero;
        hero.attackRange.current = each.range;
        hero.targeting.targetLast = each.targetLast;
        if (each.ability) world.Own(each.ability);
        const Ref<Monster> monsters[] = {world.AddMonster({0, 0, 4}), world.AddMonster({6, 0, 2}),
                                         world.AddMonster({-9, 0, 0})};
        GameObject& rock = world.SpawnJson(R"({ "layer": 12, "SphereCollider": {} })");
        rock.transform.SetPosition(hero.transform.Position() + Vec3(0, 0.5f, 2));
        hero.targeting.ChooseTarget();
        EXPECT_EQ(hero.currentTarget.Get(), each.target < 0 ? nullptr : monsters[each.target].Get()) << each.rule;
    }
}

TEST(Hero, ShootsAtThoseWhomHeSeesAndReaches) {
    HeroWorld world;
    PlayerController& hero = world.hero;
    Monster& near = world.AddMonster({0, 0, 4});
    Monster& far = world.AddMonster({0, 0, -8});
    const auto target = [&] {
        hero.targeting.ChooseTarget();
        return hero.currentTarget.Get();
    };
    EXPECT_EQ(target(), &near);
    GameObject& hedge = world.SpawnJson(R"({ "layer": 12, "BoxCollider": { "size": [2, 2, 2] } })");
    hedge.transform.SetPosition(hero.transform.Position() + Vec3(1.2f, 0, 2));
    EXPECT_EQ(target(), &far) << "a shot would graze the hedge";
    far.gameObject.SetActive(false);
    EXPECT_EQ(target(), &near) << "the other is below the ground";
    near.gameObject.SetActive(false);
    EXPECT_FALSE(target());
}

TEST(Hero, AimsALeapAtAFreePlaceInFrontOfTheTarget) {
    HeroWorld world(1);
    PlayerController& hero = world.hero;
    Service<Assets>().Add("leap", R"({ "PlayerController": { "specialAttackEvent": ["EndAction"] } })");
    ApplyPrefab(hero.gameObject, "leap");
    Monster& monster = world.AddMonster({0, 0, 11});
    const float radius = monster.gameObject.Get<CapsuleCollider>()->radius;
    hero.targeting.ChooseTarget();
    EXPECT_TRUE(monster.IsTargetMarkShown());
    EXPECT_NEAR(hero.targeting.aimPoint.z, monster.transform.Position().z - 4.5f - radius, 0.01f);

    GameObject& rock = world.SpawnJson(R"({ "layer": 12, "BoxCollider": { "size": [2, 2, 2] } })");
    rock.transform.SetPosition(hero.targeting.aimPoint);
    hero.targeting.ChooseTarget();
    EXPECT_FALSE(monster.IsTargetMarkShown());
}
