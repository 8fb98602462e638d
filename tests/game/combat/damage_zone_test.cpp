#include "game/combat/units/damage_zone.h"
#include "tests/game/combat/arena.h"

static DamageZone& Zone(Arena& world, const char* name, Vec3 place, const DamageInfo& damage) {
    world.Root();
    return *DamageZone::Leave(name, damage, place);
}

TEST(DamageZoneTest, HurtsTheOtherSideForItsTime) {
    Arena world;
    Monster& cactus = world.Put(4, {2, 0, 0});
    world.hero.hitCooldown = 0;
    world.Run(0.2s);
    world.hero.SetHp(400);
    const DamageZone& blast = Zone(world, "blast", world.middle, {.amount = 10, .source = cactus});
    EXPECT_EQ(world.hero.hp, 400);  // not before its first update
    world.Run(0.14s);
    EXPECT_EQ(world.hero.hp, 390);
    EXPECT_EQ(cactus.hp, cactus.maxHp);
    world.Run(1s);
    EXPECT_EQ(world.hero.hp, 390);
    EXPECT_FALSE(blast.gameObject.IsActive());
    EXPECT_EQ(&Zone(world, "blast", world.middle, {.amount = 10, .source = world.hero}), &blast);
    world.Run(0.14s);
    EXPECT_EQ(world.hero.hp, 390);
    EXPECT_EQ(cactus.hp, cactus.maxHp - 10);
}

TEST(DamageZoneTest, WhatADeadMonsterLeavesStillHurtsTheHero) {
    Arena world;
    Monster& thrower = world.Put(4, {2, 0, 0});
    Monster& friendly = world.Put(4, {-2, 0, 0});
    world.hero.hitCooldown = 0;
    world.Run(0.2s);
    const DamageInfo damage = thrower.CreateDamage();
    thrower.gameObject.DestroyNow();
    world.hero.SetHp(400);
    Zone(world, "blast", world.middle, damage);
    world.Run(0.3s);
    EXPECT_LT(world.hero.hp, 400);
    EXPECT_EQ(friendly.hp, friendly.maxHp);
}

TEST(DamageZoneTest, PuddlesWorkOnWhoeverStays) {
    Arena world;
    Monster& cactus = world.Put(4, {5, 0, 8});
    world.Run(0.2s);
    Zone(world, "web puddle", world.middle, {.amount = 10, .source = cactus});
    world.Run(0.2s);
    EXPECT_TRUE(world.hero.HasStatus(EffectKind::Frost));
    const int before = world.hero.hp;
    Zone(world, "fire puddle", world.middle, {.amount = 10, .source = cactus});
    world.Run(1s);
    EXPECT_TRUE(world.hero.HasStatus(EffectKind::Burn));
    EXPECT_LT(world.hero.hp, before);
    world.Run(4s);
    Zone(world, "slime puddle", world.middle, {.amount = 10, .source = cactus});
    world.Run(0.2s);
    EXPECT_TRUE(world.hero.HasStatus(EffectKind::Poison));
}

TEST(DamageZoneTest, FireSpreadsToWhatBurns) {
    for (const char* name : {"web puddle", "slime puddle", "moth dust"})
        for (const char* fire : {"fire puddle", "puddle/Burn", "comet blast"}) {
            SCOPED_TRACE(name + std::string(" and ") + fire);
            Arena world;
            Monster& cactus = world.Put(4, {5, 0, 8});
            world.Run(1s);
            const DamageZone& fuel = Zone(world, name, world.middle, {.amount = 1, .source = cactus});
            world.Run(0.1s);
            Zone(world, fire, world.middle + Vec3(2, 0, 0), {.amount = 1, .source = world.hero});
            world.Run(0.2s);
            EXPECT_FALSE(fuel.gameObject.IsActive());
            EXPECT_TRUE(world.hero.HasStatus(EffectKind::Burn));  // by what stood in the monster's puddle
        }
}

TEST(DamageZoneTest, AttractsMonstersWhileItIsThere) {
    Arena world;
    Monster& toadstool = world.Put(1, {0, 0, 8});
    world.Run(0.2s);
    DamageZone& lure = Zone(world, "web puddle", toadstool.transform.Position(), {.source = world.hero});
    lure.mode = DamageZone::Mode::Attracts;
    lure.targetPriority = 1;
    world.Run(0.1s);
    EXPECT_EQ(toadstool.attractor.object.Get(), &lure.gameObject);
    toadstool.transform.SetPosition(world.middle + Vec3(8, 0, 8));
    world.Run(0.1s);
    EXPECT_FALSE(toadstool.attractor.object);
}
