#include "engine/base/clock.h"
#include "game/combat/hero/names.h"
#include "game/run/level_controller.h"
#include "tests/game/combat/hero_world.h"

TEST(HeroHealth, HitsAreReducedByWhatTheyAre) {
    const struct {
        const char* rule;
        DamageInfo hit;
        int taken;
        std::function<void(PlayerController&)> before = [](PlayerController&) {};
        bool byBoss = false;
    } cases[] = {
        {"an ordinary hit", {.amount = 30}, 20},
        {"at least 1", {.amount = 3}, 1},
        {"what he does to himself", {.amount = 3, .kind = HitKind::Self}, 3},
        {"a status", {.amount = 30, .statusId = StatusId::Burn}, 30},
        {"a shot", {.amount = 30, .kind = HitKind::Shot}, 15},
        {"a shot on a guarded hero",
         {.amount = 30, .kind = HitKind::Shot},
         7,
         [](PlayerController&) { HeroWorld::Own(Abilities::shotGuard), ItemEffects::get_Instance().bonus22 = 8; }},
        {"a touch", {.amount = 30, .kind = HitKind::Contact}, 13},
        {"a boss", {.amount = 30}, 12, [](PlayerController&) {}, true},
        {"a weak boss hurts nobody", {.amount = 12}, 0, [](PlayerController&) {}, true},
        {"while he stands", {.amount = 30}, 14, [](PlayerController&) { HeroWorld::Own(Abilities::standingGuard); }},
        {"which is not while he walks",
         {.amount = 30},
         20,
         [](PlayerController& hero) { HeroWorld::Own(Abilities::standingGuard), hero.moving = true; }},
    };
    for (const auto& each : cases) {
        HeroWorld world;
        PlayerController& hero = world.hero;
        hero.dodgeChance = 0;
        hero.stats.bonusDamage = 10;
        hero.stats.stat5Flat = 5;
        hero.stats.stat6Flat = 7;
        hero.stats.stat23Flat = 8;
        each.before(hero);
        DamageInfo hit = each.hit;
        MonsterRow boss;
        boss.rank = Rank::Boss;
        if (each.byBoss) {
            Monster& monster = world.AddMonster({0, 0, 9});
            monster.row = &boss;
            hit.source = monster;
        }
        const int before = hero.hp;
        EXPECT_EQ(hero.TakeHit(hit), each.taken) << each.rule;
        EXPECT_EQ(before - hero.hp, each.taken) << each.rule;
    }
}

TEST(HeroHealth, SpareLivesGoOneByOne) {
    HeroWorld world;
    PlayerController& hero = world.hero;
    for (int i = 0; i < 2; ++i) ItemEffects::Apply(Abilities::spareLife);
    for (int left = 1; left >= 0; --left) {
        hero.dodgeChance = 0;
        hero.canSurviveLethal = false;
        hero.TakeHit({.amount = 5000, .ignoreHitCooldown = true});
        EXPECT_EQ(hero.hp, hero.maxHp);
        EXPECT_EQ(ItemEffects::HasItem(Abilities::spareLife), left > 0);
        EXPECT_FLOAT_EQ(Service<Clock>().TimeScale(), 0.3f);
        world.Run(0.6s);
        EXPECT_FLOAT_EQ(Service<Clock>().TimeScale(), 1);
    }
    hero.dodgeChance = 0;
    hero.canSurviveLethal = false;
    hero.TakeHit({.amount = 5000, .ignoreHitCooldown = true});
    EXPECT_TRUE(hero.dead);
}

TEST(HeroHealth, GearStrengthensShieldsAndHealsWithEachKill) {
    HeroWorld world;
    PlayerController& hero = world.hero;
    hero.SetHp(hero.maxHp = 1000);
    const auto shieldAfter = [&](std::chrono::duration<double> time) {
        hero.hpBar->AddExtra(-hero.Shield());
        hero.ApplyEffect({.kind = EffectKind::Shield, .value = 0.1f});
        world.Run(time);
        return hero.Shield();
    };
    EXPECT_EQ(shieldAfter(0s), 100);
    EXPECT_EQ(shieldAfter(1s), 50);
    hero.stats.stat33 = 0.5f;
    EXPECT_EQ(shieldAfter(0s), 150);
    hero.stats.stat32 = 1;
    EXPECT_EQ(shieldAfter(1s), 125);

    hero.SetHp(500);
    hero.stats.stat31Flat = 7;
    Monster& monster = world.AddMonster({0, 0, 30});
    world.Run(0.2s);
    monster.TakeHit({.amount = 10000});
    EXPECT_EQ(hero.hp, 507);
    EXPECT_EQ(hero.hpBar->popups.size(), 1u) << "a number tells";
    hero.Heal(7, Unit::Healing::Unseen);
    hero.SetHp(1000);
    hero.Heal(7, Unit::Healing::Quiet);
    EXPECT_EQ(hero.hpBar->popups.size(), 1u) << "nothing is healed";
}

TEST(HeroHealth, HealsByItsFactors) {
    HeroWorld world;
    PlayerController& hero = world.hero;
    hero.SetHp(100);
    hero.canSurviveLethal = false;
    hero.stats.stat25 = 1.5f;
    PlayerSkillSet::get_Instance().healBonus = 0.2f;
    hero.Heal(10, Unit::Healing::Quiet);
    EXPECT_EQ(hero.hp, 118);
    EXPECT_FALSE(hero.canSurviveLethal);
    hero.Heal(60);
    EXPECT_TRUE(hero.canSurviveLethal) << "above half";
    world.Sounds();
    hero.Heal(0);
    EXPECT_EQ(world.Sounds(), "");
}

TEST(HeroHealth, DodgingSendsABlastWithTheAbility) {
    HeroWorld world;
    world.Own(Abilities::blastOnDodge);
    const Monster& monster = world.AddMonster({0, 0, 2});
    world.Run(0.2s);  // fresh ones cannot be hurt
    world.hero.TakeHit({.amount = 30, .forceMiss = true});
    world.Run(0.1s);
    EXPECT_LT(monster.hp, 1000);
}
