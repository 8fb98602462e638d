#include "game/core/effects/effects.h"
#include "engine/picture/picture.h"
#include "game/core/effects/color_flash.h"
#include "game/core/effects/effect_player.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/effects/timed_animation_effect.h"
#include "game/core/names.h"
#include "game/core/object_pool.h"
#include "game/core/value_bar.h"
#include "tests/test_world.h"

namespace {
class EffectsTest : public testing::Test {
protected:
    TestWorld world;
    PooledEffectGroup& group = world.Add<PooledEffectGroup>();
    GameObject& unit = world.Root().AddChild("unit");
};
}

TEST_F(EffectsTest, PlayOnATargetAgainInPlace) {
    const auto first = EffectPlayer::PlayWithBase(HitEffectKind::Wood, unit);
    EXPECT_EQ(EffectPlayer::PlayWithBase(HitEffectKind::Wood, unit), first);
    EXPECT_EQ(unit.Children().size(), 2);  // with the base
    world.Run(2s);
    EXPECT_FALSE(first->IsActive());
    EXPECT_EQ(first->Parent(), &unit);
    EffectPlayer::PlayWithBase(HitEffectKind::Wood, unit);
    EXPECT_TRUE(first->IsActive());

    const auto status = EffectPlayer::PlayIfRegistered(UnitEffectKind::Stun, unit);
    world.Run(5s);
    EXPECT_TRUE(status->IsActive());  // until somebody stops it
    GameUtil::StopEffect(status);
    EXPECT_FALSE(status->IsActive());
    EXPECT_FALSE(EffectPlayer::PlayIfRegistered(UnitEffectKind::None, unit));
}

TEST_F(EffectsTest, WarningsFillAsLongAsTheyAreTold) {
    const auto ring = EffectPlayer::WarnAt({0, 0, 5}, 2);
    const Vec3& filled = ring->Find("Inner")->transform.localScale;
    world.Run(1s);
    EXPECT_NEAR(filled.x, 0.55f, 0.05f);
    world.Run(1.1s);
    EXPECT_FALSE(ring->IsActive());

    EXPECT_EQ(ObjectPool::Spawn(Effects::warning), ring);
    world.Run(1s);
    ring->Get<TimedAnimationEffect>()->Play({}, 1, 1.5f);  // a second of the delay is over
    world.Run(1s);
    EXPECT_NEAR(filled.x, 0.55f, 0.05f);
}

TEST_F(EffectsTest, ReturnToThePoolWithoutATarget) {
    const auto death = EffectPlayer::PlayAtPosition(UnitEffectKind::Death, {1, 0, 2});
    EXPECT_EQ(death->transform.Position(), Vec3(1, 0, 2));
    world.Run(2s);
    EXPECT_FALSE(death->IsActive());
    EXPECT_EQ(EffectPlayer::PlayAtPosition(UnitEffectKind::Death, {0, 0, 0}), death);
}

TEST_F(EffectsTest, OnlyTwoOfAKindStayAtOnePlace) {
    const auto play = [](float x) { return EffectPlayer::SpawnAndPlay(Effects::obstacle, {x, 0, 0}); };
    const auto first = play(0), second = play(0), elsewhere = play(1), third = play(0.1f);
    EXPECT_FALSE(first->IsActive());
    for (const auto& each : {second, elsewhere, third}) EXPECT_TRUE(each->IsActive());
    group.ClearLevelObjects();
    for (const auto& each : {second, elsewhere, third}) EXPECT_FALSE(each->IsActive());
}

TEST_F(EffectsTest, GoBackToThePoolBeforeTheirTargetDies) {
    const auto status = EffectPlayer::PlayIfRegistered(UnitEffectKind::Burn, unit);
    ObjectPool::Destroy(unit);
    world.Run(0.1s);
    ASSERT_TRUE(status);
    EXPECT_EQ(EffectPlayer::PlayIfRegistered(UnitEffectKind::Burn, world.Root().AddChild("next")), status);
}

TEST_F(EffectsTest, EachKindOfHitAndUnitHasItsOwn) {
    for (const HitEffectKind kind :
         {HitEffectKind::Wood, HitEffectKind::Cloth, HitEffectKind::Shell, HitEffectKind::Metal, HitEffectKind::Blade})
        EXPECT_TRUE(EffectPlayer::PlayWithBase(kind, unit));
    for (const auto& [name, kind] : TypeOf<UnitEffectKind>().members)
        EXPECT_EQ(!!EffectPlayer::PlayIfRegistered(static_cast<UnitEffectKind>(kind), unit), name != "None") << name;
}

TEST_F(EffectsTest, FlashesThreeTimes) {
    const Figure& figure = unit.Add<Figure>();
    ColorFlash& flash = unit.Add<ColorFlash>();
    flash.flashCount = -1;
    flash.interval = 0.1f;
    flash.Flash();
    std::string seen;
    for (int i = 0; i < 8; ++i) {
        world.Run(i == 0 ? 0.04s : 0.1s);
        seen += figure.flash > 0 ? '#' : '.';
    }
    EXPECT_EQ(std::count(seen.begin(), seen.end(), '#'), 3) << seen;
    EXPECT_EQ(seen.back(), '.');
}

// A fight goes on with what its first minute has brought forth.
TEST(ObjectPool, MakesNothingNewInALongFight) {
    TestWorld world("scenes/room.json");
    world.Add<PooledEffectGroup>();
    const auto fight = [&](int rounds) {
        const int before = world.Root().AddChild("probe").id;
        for (int i = 0; i < rounds; ++i) {
            GameObject& monster = world.Root().AddChild("monster");
            const auto bar = ObjectPool::Spawn("monster bar", monster)->Get<ValueBar>();
            for (const UnitEffectKind status : {UnitEffectKind::Burn, UnitEffectKind::Frost, UnitEffectKind::Stun})
                EffectPlayer::PlayIfRegistered(status, monster);
            for (int hit = 0; hit < 10; ++hit) {
                EffectPlayer::PlayWithBase(HitEffectKind::Wood, monster);
                EffectPlayer::SpawnAndPlay("point/spark", {static_cast<float>(hit), 0, 0});
                bar->ShowPopupText({.kind = HitDisplay::Kind::Hit}, 5);
                world.Run(0.1s);
            }
            EffectPlayer::PlayAtPosition(UnitEffectKind::Death, {0, 0, 0});
            ObjectPool::Destroy(monster);
        }
        return world.Root().AddChild("probe").id - before - 1 - rounds;
    };
    EXPECT_GT(fight(5), 0);
    EXPECT_EQ(fight(10), 0);
}

TEST(StatusLook, GlazesTheFigureAndLinesUpItsMarks) {
    TestWorld world;
    GameObject& unit = world.SpawnJson(R"({
        "children": {
            "Body": { "Figure": {} },
            "Bar": { "position": [0, 3, 0], "ValueBar": {} },
            "Burn": { "StatusLook": { "glaze": "FF8A2BA0", "mark": "Mark" }, "children": { "Mark": {} } },
            "Frost": { "StatusLook": { "glaze": "8FDCFFC0", "mark": "Mark" }, "children": { "Mark": {} } }
        }
    })");
    const Figure& figure = *unit.GetInChildren<Figure>();
    const auto markOf = [&](const char* status) { return unit.Find(status)->Find("Mark")->transform.Position(); };
    world.Run(0.02s);
    EXPECT_GT(figure.glaze.alpha, 0);
    EXPECT_GT(markOf("Frost").x - markOf("Burn").x, 0.9f);

    unit.Find("Frost")->SetActive(false);
    world.Run(0.02s);
    EXPECT_EQ(figure.glaze, (Color{0xFF, 0x8A, 0x2B, 0xA0}));  // the other one still burns
    EXPECT_EQ(markOf("Burn").x, 0);
    EXPECT_GT(markOf("Burn").y, 3);
    const ValueBar& bar = *unit.GetInChildren<ValueBar>();
    EXPECT_GT(bar.sideSlotsOnly, 0) << "a number would cover the mark";
    unit.Find("Bar")->SetActive(false);  // as of whoever falls
    world.Run(0.02s);
    EXPECT_FALSE(unit.Find("Burn")->Find("Mark")->IsActive()) << "it hangs over nothing";
    unit.Find("Burn")->SetActive(false);
    EXPECT_EQ(figure.glaze.alpha, 0);
    EXPECT_EQ(bar.sideSlotsOnly, 0);
}
