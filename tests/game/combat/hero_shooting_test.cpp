#include "game/combat/hero/names.h"
#include "game/combat/shots/volley.h"
#include "game/core/effects/timed_animation_effect.h"
#include "tests/game/combat/hero_world.h"

#include <algorithm>

// The directions of all shots in the air, in degrees to the right.
static std::vector<int> Directions(TestWorld& world) {
    std::vector<int> found;
    for (const auto& shot : world.Root().GetAllInChildren<ProjectileBase>(false))
        found.push_back(static_cast<int>(std::lround(ToEuler(shot->transform.Rotation()).y)));
    std::sort(found.begin(), found.end());
    return found;
}

TEST(HeroShooting, VolleysGrowWithAbilities) {
    EXPECT_EQ(Volley::SpreadOffsets(0), (std::vector<float>{}));
    EXPECT_EQ(Volley::SpreadOffsets(5), (std::vector<float>{0, 1, -1, 2, -2}));
    EXPECT_EQ(Volley::SpreadOffsets(4), (std::vector<float>{-0.5f, 0.5f, -1.5f, 1.5f}));
    const struct {
        const char* rule;
        int front, diagonal, side, back;
        std::vector<int> directions;
    } cases[] = {
        {"one", 1, 0, 0, 0, {0}},
        {"two ahead", 2, 0, 0, 0, {0, 0}},
        {"a fan", 1, 1, 0, 0, {-45, 0, 45}},
        {"a larger one", 1, 2, 0, 0, {-60, -30, 0, 30, 60}},
        {"all round", 1, 0, 1, 1, {-90, 0, 90, 180}},
    };
    for (const auto& each : cases) {
        HeroWorld world;
        ItemEffects& items = ItemEffects::get_Instance();
        items.frontShots = each.front, items.diagonalShots = each.diagonal;
        items.sideShots = each.side, items.backShots = each.back;
        world.hero.shooting.Shoot();
        std::vector<int> found = Directions(world);
        for (int& angle : found)
            if (angle == -180) angle = 180;
        std::sort(found.begin(), found.end());
        EXPECT_EQ(found, each.directions) << each.rule;
        EXPECT_EQ(world.hero.stats.shotCounter, 1) << "a volley is one shot";
        world.hero.moving = true;
        world.hero.shooting.Shoot();
        EXPECT_EQ(world.hero.stats.shotCounter, 1) << "nobody shoots while he walks";
    }
}

TEST(HeroShooting, HitsWhomHeAimsAt) {
    HeroWorld world;
    world.hero.stats.statusFactors.clear();
    Monster& near = world.AddMonster({4, 0, 3});
    Monster& far = world.AddMonster({-7, 0, 5});
    world.Run(0.2s);  // fresh ones cannot be hurt
    world.hero.targeting.ChooseTarget();
    world.hero.shooting.Shoot();
    world.Run(0.5s);
    EXPECT_LT(near.hp, 1000);
    EXPECT_EQ(far.hp, 1000);
}

TEST(HeroShooting, NeverGivesAwayWhereSomebodyWillAppear) {
    HeroWorld world;
    Monster& ghost = world.AddMonster({0, 0, 6});
    world.hero.targeting.ChooseTarget();
    world.hero.shooting.Shoot();
    ghost.transform.SetPosition(world.hero.transform.Position() + Vec3(6, 0, 0));
    ghost.gameObject.SetActive(false);  // as between its places
    world.hero.shooting.Shoot();
    EXPECT_EQ(Directions(world), (std::vector{0, 0}));
    ghost.gameObject.SetActive(true);
    world.hero.shooting.Shoot();
    EXPECT_EQ(Directions(world), (std::vector{0, 0, 90}));
}

TEST(HeroAttacks, TakeTheirTurns) {
    HeroWorld world;
    PlayerController& hero = world.hero;
    hero.attacks.SetBurstPattern(false);
    ItemEffects::get_Instance().critChanceBonus = -1;
    std::vector<int> attacks;
    for (int i = 0; i < 4; ++i) attacks.push_back(hero.ChooseSkill());
    EXPECT_EQ(attacks, (std::vector{1, 0, 1, 0}));
    ItemEffects::get_Instance().critChanceBonus = 1;
    EXPECT_EQ(hero.ChooseSkill(), 2) << "a critical one";
    ItemEffects::get_Instance().critChanceBonus = -1;
    EXPECT_EQ(hero.ChooseSkill(), 1) << "and on";
}

TEST(HeroAttacks, Hero3AlsoShootsTheOthers) {
    HeroWorld world(3);
    PlayerController& hero = world.hero;
    for (const float x : {-6.0f, -3.0f, 3.1f, 6.1f}) world.AddMonster({x, 0, 2});
    hero.targeting.ChooseTarget();
    ItemEffects::get_Instance().count3007 = 2;
    hero.attacks.OnVolleyFired();
    EXPECT_EQ(Directions(world).size(), 2);
    ItemEffects::get_Instance().count3007 = 100;
    hero.attacks.OnVolleyFired();
    EXPECT_EQ(Directions(world).size(), 2 + 3);
}

TEST(HeroCharge, FillsBurstsAndFillsAgain) {
    HeroWorld world(5);
    HeroCharge& gauge = world.hero.charge;
    gauge.AddCharge(-5);
    EXPECT_GE(gauge.charge, 0);
    world.Run(9.5s);
    EXPECT_FALSE(gauge.burstActive);
    world.Run(1s);
    EXPECT_TRUE(gauge.burstActive);
    world.Run(5s);
    EXPECT_EQ(gauge.charge, HeroCharge::full) << "it waits for a spin";
    world.hero.channels.spinActive = true;
    world.Run(0.6s);
    EXPECT_NEAR(gauge.charge, 60, 2);
    gauge.AddCharge(25);
    EXPECT_NEAR(gauge.charge, 60, 2) << "a burst gains nothing";
    world.hero.EndAction();
    world.Run(3s);
    EXPECT_NEAR(gauge.charge, 30, 2);
    world.Run(3.2s);
    EXPECT_FALSE(gauge.burstActive);
}

TEST(HeroAttacks, WalkingEarnsASpecialAttack) {
    HeroWorld world(3);
    PlayerController& hero = world.hero;
    world.Own(Abilities::fanOfBombs);
    hero.attacks.specialCooldownBase = 1;
    hero.attacks.attackIndexById[Abilities::fanOfBombs] = 2;
    Monster& monster = world.AddMonster({0, 0, 6});
    hero.attackRange.current = 10;
    const auto isReady = [&] { return hero.gameObject.Find(Parts::specialReady)->IsActive(); };
    world.Run(3s);
    EXPECT_FALSE(isReady()) << "standing earns nothing";
    world.Play("press 360 300; run 1.1");
    EXPECT_TRUE(isReady());
    hero.currentTarget = monster;
    EXPECT_EQ(hero.ChooseSkill(), 2);

    hero.attacks.OnVolleyFired();
    EXPECT_EQ(Directions(world), (std::vector{-30, -24, -18, -12, -6, 0, 6, 12, 18, 24}));
    world.Run(0.04s);
    EXPECT_FALSE(isReady());
}

TEST(HeroAttacks, WhoLosesHisSpecialAttackWhileItIsReadyFightsOn) {
    for (const auto& [kind, ability] : {std::pair(HeroId::Lamplighter, Abilities::firstShot),
                                        {HeroId::Smith, Abilities::aimAtAll},
                                        {HeroId::Smith, Abilities::fanOfBombs},
                                        {HeroId::Stargazer, Abilities::comets}}) {
        HeroWorld world(kind);
        const Monster& monster = world.AddMonster({0, 0, 6}, 100000);
        ItemEffects::Apply(ability);
        const Ref<GameObject> mark = world.hero.gameObject.Find(Parts::specialReady);
        world.Play("press 360 300; run 3.2");
        EXPECT_TRUE(mark->IsActive()) << ability;
        ItemEffects::Remove(ability);
        world.Run(0.04s);
        EXPECT_FALSE(mark->IsActive()) << ability;
        EXPECT_EQ(world.hero.attackRange.current, world.hero.attackRange.baseValue) << ability;
        world.hero.transform.SetPosition(monster.transform.Position() - Vec3(0, 0, 6));
        world.Play("release 360 300; run 3");
        EXPECT_LT(monster.hp, 100000) << ability;
    }
}

TEST(HeroShooting, AVolleyComesAgainUnlessHeWalks) {
    for (const bool walks : {false, true}) {
        HeroWorld world;
        ItemEffects::get_Instance().count2004 = 2;
        world.hero.shooting.Shoot();
        world.Run(0.16s);
        EXPECT_EQ(Directions(world).size(), 2);
        world.hero.moving = walks;
        world.hero.driver->SetEnabled(false);
        world.Run(0.16s);
        EXPECT_EQ(Directions(world).size(), walks ? 2 : 3);
    }
}

TEST(HeroShooting, AShadowRepeatsHisVolley) {
    for (const bool dies : {false, true}) {
        HeroWorld world;
        world.hero.driver->SetEnabled(false);
        const Monster& monster = world.AddMonster({0, 0, 8});
        world.Run(0.2s);
        world.hero.currentTarget = Ref<Unit>(const_cast<Monster&>(monster));
        world.hero.shooting.SummonShadow();
        world.hero.transform.SetPosition({8, 0, 20});
        if (dies) world.hero.Die();
        world.Run(0.8s);
        EXPECT_EQ(monster.hp, 1000) << "not yet";
        world.Run(1s);
        EXPECT_EQ(monster.hp < 1000, !dies);
        EXPECT_EQ(world.Root().GetAllInChildren<TimedAnimationEffect>(false).size(), 0) << "and it is gone";
    }
}
