#include "game/core/effects/popup_text.h"
#include "tests/game/combat/plain_unit.h"

using enum HitDisplay::Kind;
using enum HitDisplay::Style;
static void Plainly(DamageInfo&) {}

static const struct {
    const char* rule;
    std::function<void(Unit& victim)> before;
    std::function<void(DamageInfo&)> hit;  // of 20
    int applied, hp, shield;
    HitDisplay::Kind kind = Hit;
    HitDisplay::Style style = Plain;
    int shown = 20;
} hits[] = {
    {"an ordinary hit", [](Unit&) {}, Plainly, 20, 80, 0},
    {"the shield goes first", [](Unit& it) { it.hpBar->AddExtra(15); }, Plainly, 20, 95, 0},
    {"a strong shield takes all", [](Unit& it) { it.hpBar->AddExtra(30); }, Plainly, 20, 100, 10},
    {"reduction cuts off the fraction", [](Unit& it) { it.damageReduction = 0.33f; }, Plainly, 13, 87, 0, Hit, Plain,
     13},
    {"nothing reduces what one does to oneself", [](Unit& it) { it.damageReduction = 0.5f; },
     [](DamageInfo& hit) { hit.kind = HitKind::Self; }, 20, 80, 0},
    {"a critical hit", [](Unit&) {}, [](DamageInfo& hit) { hit.critMultiplier = 1.55f; }, 31, 69, 0, Hit, Critical, 31},
    {"after the reduction", [](Unit& it) { it.damageReduction = 0.33f; },
     [](DamageInfo& hit) { hit.critMultiplier = 2; }, 26, 74, 0, Hit, Critical, 26},
    {"a block still costs 1", [](Unit& it) { it.blockCharges = 1; }, Plainly, 1, 99, 0, Blocked},
    {"but never the last", [](Unit& it) { it.blockCharges = 1, it.SetHp(1); }, Plainly, 0, 1, 0, Blocked},
    {"a dodged hit", [](Unit&) {}, [](DamageInfo& hit) { hit.forceMiss = true; }, 0, 100, 0, Dodged, Plain, 0},
    {"more than there is", [](Unit& it) { it.SetHp(5); }, Plainly, 5, 0, 0},
    {"a lethal one", [](Unit& it) { it.hpBar->AddExtra(50); }, [](DamageInfo& hit) { hit.lethal = true; }, 150, 0, 0,
     Hit, Lethal},
    {"death-proof", [](Unit& it) { it.ApplyEffect({.kind = EffectKind::DeathProof, .duration = 9}); },
     [](DamageInfo& hit) { hit.lethal = true; }, 20, 80, 0},
    {"but not against an execution", [](Unit& it) { it.ApplyEffect({.kind = EffectKind::DeathProof, .duration = 9}); },
     [](DamageInfo& hit) { hit.execute = true; }, 100, 0, 0, Hit, Execute},
    {"fire's number", [](Unit&) {}, [](DamageInfo& hit) { hit.statusId = StatusId::Burn; }, 20, 80, 0, Burn, Status},
    {"a heavy blow", [](Unit&) {}, [](DamageInfo& hit) { hit.displayMode = DisplayMode::Heavy; }, 20, 80, 0, Marked},
};

TEST(Damage, TakesWhatIsLeftAfterEachRuleInItsTurn) {
    TestWorld world("scenes/room.json");
    for (const auto& each : hits) {
        Unit& it = AddPlainUnit(world, 100);
        each.before(it);
        DamageInfo hit{.amount = 20};
        each.hit(hit);
        EXPECT_EQ(it.TakeHit(hit), each.applied) << each.rule;
        EXPECT_EQ(it.hp, each.hp) << each.rule;
        EXPECT_EQ(it.Shield(), each.shield) << each.rule;
        ASSERT_FALSE(it.hpBar->popups.empty()) << each.rule;
        const auto popup = it.hpBar->popups.back();
        EXPECT_EQ(popup->display.kind, each.kind) << each.rule;
        EXPECT_EQ(popup->display.style, each.style) << each.rule;
        EXPECT_EQ(popup->number, each.shown) << each.rule;
    }
}
