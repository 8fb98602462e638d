#include "tests/game/combat/plain_unit.h"

namespace {
// A unit with 1000 health on the floor of chapter 1, where a status deals 40 times its share.
class StatusTest : public testing::Test {
protected:
    Unit& Make() { return AddPlainUnit(world, 1000); }

    TestWorld world{"scenes/room.json"};
    Unit& unit = Make();
};
}

TEST_F(StatusTest, HurtsAgainAndAgain) {
    const struct {
        StatusId id;
        std::chrono::duration<double> time;
        int lost;
    } cases[] = {
        {StatusId::Burn, 0.1s, 2},
        {StatusId::Burn, 5s, 2 * 6},  // 0.06 of 40, at once and every 0.4 s until 2 s are over
        {StatusId::Poison, 5s, 4 * 5},
        {StatusId::Poison, 20s, 4 * 10},  // 0.1 every second, for 10 s
        {StatusId::Frost, 5s, 8},         // 0.2 once
        {StatusId::Lightning, 5s, 8},
    };
    for (const auto& each : cases) {
        Unit& it = Make();
        it.ApplyStatusHits({each.id, StatusId::None});
        world.Run(each.time);
        EXPECT_EQ(1000 - it.hp, each.lost) << static_cast<int>(each.id) << " for " << each.time.count();
    }
}

TEST_F(StatusTest, KeepsTheLongerAndStrongerOfAKind) {
    unit.ApplyEffect({.kind = EffectKind::Frost, .value = 1, .duration = 3});
    unit.ApplyEffect({.kind = EffectKind::Frost, .value = 2, .duration = 1});
    ASSERT_EQ(unit.statuses.size(), 1u);
    EXPECT_EQ(unit.statuses[0].value, 2);
    world.Run(2s);
    EXPECT_TRUE(unit.HasStatus(EffectKind::Frost));
    EXPECT_EQ(unit.moveSpeedFactor, 0.5f);
    for (const EffectKind other : {EffectKind::Slow, EffectKind::Slow})
        unit.AddStatus({.kind = other, .duration = 0.1f});
    unit.frostSlow.move = 0.8f;
    world.Run(0.1s);
    EXPECT_EQ(unit.moveSpeedFactor, 0) << "and never the other way";
    world.Run(1s);
    EXPECT_FALSE(unit.HasStatus(EffectKind::Frost));
    EXPECT_EQ(unit.moveSpeedFactor, 1);
}

TEST_F(StatusTest, SomeMakeImmuneToOthers) {
    unit.ApplyEffect({.kind = EffectKind::StunProof, .duration = 1});
    unit.ApplyEffect({.kind = EffectKind::Pull, .value = 10, .duration = 1, .point = {0, 0, 50}});
    EXPECT_TRUE(unit.HasStatus(EffectKind::Pull));
    world.Run(0.5s);
    EXPECT_NEAR(unit.transform.Position().z, 5, 0.3f);
}

TEST_F(StatusTest, BuffsCountWhileTheyLast) {
    unit.critChance.baseValue = 0.1f;
    unit.ApplyEffect({.kind = EffectKind::CritChance, .value = 0.3f, .duration = 1});
    unit.ApplyEffect({.kind = EffectKind::CritChance, .value = 0.3f, .duration = 1});
    EXPECT_FLOAT_EQ(unit.critChance.current, 0.4f);
    world.Run(1.1s);
    EXPECT_FLOAT_EQ(unit.critChance.current, 0.1f);
}

TEST_F(StatusTest, AShieldProtectsAndFadesAndTakesItsStatusAlong) {
    Unit& attacker = Make();
    unit.ApplyEffect({.kind = EffectKind::Shield, .value = 0.1f});
    EXPECT_EQ(unit.Shield(), 100);
    unit.TakeHit({.amount = 20, .source = &attacker});
    EXPECT_EQ(unit.hp, 1000);
    EXPECT_TRUE(attacker.HasStatus(EffectKind::Frost));  // the thorns
    world.Run(0.2s);
    EXPECT_EQ(unit.Shield(), 70);  // at least 1 a step
    unit.TakeHit({.amount = 80, .source = &attacker});
    EXPECT_EQ(unit.hp, 990);
    EXPECT_FALSE(unit.HasStatus(EffectKind::Thorns));
}

TEST_F(StatusTest, HitsAnswerTheirSource) {
    Unit& attacker = Make();
    unit.reflect.current = attacker.reflect.current = 0.5f;  // which does not go on for ever
    attacker.lifesteal = 0.5f;
    attacker.SetHp(500);
    unit.TakeHit({.amount = 100, .source = &attacker, .allowLifesteal = true});
    EXPECT_EQ(unit.hp, 900);
    EXPECT_EQ(attacker.hp, 500 - 50 + 50);
}
