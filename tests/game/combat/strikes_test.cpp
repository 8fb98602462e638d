#include "tests/game/combat/arena.h"

namespace {
// The hero looks away from the viewer. Five dummies stand around: two ahead, one behind, one on each side.
class StrikesTest : public testing::Test {
protected:
    StrikesTest() {
        hero.transform.SetRotation({1, 0, 0, 0});
        for (const Vec3& place : {Vec3(0, 0, 6), Vec3(0.3f, 0, 10), Vec3(0, 0, -6), Vec3(6, 0, 0), Vec3(-6, 0, 0)}) {
            GameObject& dummy = arena.SpawnJson(R"({
                "tag": "monster", "layer": 8,
                "Unit": {}, "CapsuleCollider": { "center": [0, 1, 0] }, "Rigidbody": { "mass": 1000000 }
            })");
            dummy.transform.SetPosition(arena.middle + place);
            dummies.push_back(*dummy.Get<Unit>());
            dummies.back()->InitUnit("monster bar");
        }
    }
    std::string Strike(EffectKind kind, int level) {
        for (const auto& each : dummies) each->maxHp = each->hp = 10000;
        hero.ApplyEffect({.kind = kind,
                          .value = 1,
                          .level = level,
                          .point = dummies[0]->transform.Position(),
                          .prefab = "spark",
                          .caster = hero});
        arena.Run(2.5s);
        std::string hurt;
        for (const auto& each : dummies) hurt += each->hp < 10000 ? 'x' : '.';
        return hurt;
    }

    Arena arena;
    PlayerController& hero = arena.hero;
    std::vector<Ref<Unit>> dummies;
};
}

TEST_F(StrikesTest, ReachMoreAsTheyGrow) {
    EXPECT_EQ(Strike(EffectKind::Comet, 1), "x....");
    EXPECT_EQ(Strike(EffectKind::Fan, 1), "xx...");
    EXPECT_EQ(Strike(EffectKind::Fan, 5), "xx...");
    EXPECT_EQ(Strike(EffectKind::Ring, 1), "x.xxx");  // each shot ends at the first it meets
    EXPECT_EQ(Strike(EffectKind::Ring, 2), "xxxxx");
    EXPECT_EQ(Strike(EffectKind::Ring, 5), "xxxxx");
    EXPECT_TRUE(Strike(EffectKind::Comet, 5).starts_with('x'));
}
