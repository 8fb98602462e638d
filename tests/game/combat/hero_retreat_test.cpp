#include "game/combat/hero/names.h"
#include "tests/game/combat/hero_world.h"

#include <glm/geometric.hpp>

namespace {
// Hero 4, with everything that keeps others away from him.
class HeroRetreatTest : public testing::Test {
protected:
    HeroRetreatTest() {
        world.Own(Abilities::closeTarget);
        ItemEffects::get_Instance().volleyBonus = 2;
        hero.driver->SetEnabled(false);
    }
    float WayTo(const Monster& monster) { return hero.targeting.DistanceTo(monster); }

    HeroWorld world{HeroId::Stargazer};
    PlayerController& hero = world.hero;
};
}

TEST_F(HeroRetreatTest, ASweepHurtsAndThrowsBackAllAround) {
    const Monster &ahead = world.AddMonster({0, 0, 4}), &behind = world.AddMonster({0, 0, -7.5f}),
                  &far = world.AddMonster({9, 0, 0});
    world.Run(0.2s);
    hero.retreat.SweepStrike(8, 0);
    EXPECT_EQ(ahead.hp, 1000);
    hero.retreat.SweepStrike(8, 1);
    for (const Monster* each : {&ahead, &behind}) EXPECT_EQ(1000 - each->hp, 2 * hero.attack.current);
    EXPECT_EQ(far.hp, 1000);
    world.Run(0.5s);
    EXPECT_NEAR(WayTo(ahead), 12, 0.7f);
    EXPECT_NEAR(WayTo(far), 9, 0.01f);
}

TEST_F(HeroRetreatTest, ABackstepLastsAsLongAsHisAttack) {
    const struct {
        const char* rule;
        std::function<void()> cut;
        float way;
    } cases[] = {
        {"to its end", [] {}, 5},
        {"a second one changes nothing", [this] { hero.retreat.Backstep(); }, 5},
        {"the player walks",
         [this] {
             hero.MoveStep({0, 0});
         },
         2.5f},
        {"stunned", [this] { hero.ApplyEffect({.kind = EffectKind::Stun, .duration = 0.1f}); }, 2.5f},
    };
    for (const auto& each : cases) {
        hero.StopMoving();
        const Vec3 start = hero.transform.Position();
        const auto way = [&] { return glm::distance(start, hero.transform.Position()); };
        hero.StartAttack(1);
        for (int i = 0; i < 50 && way() < 2.5f; ++i) world.Run(0.02s);
        each.cut();
        world.Run(1s);
        EXPECT_NEAR(way(), each.way, 0.2f) << each.rule;
    }
}
