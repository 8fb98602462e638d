#include "game/combat/units/action_text.h"
#include "game/run/level_controller.h"
#include "tests/game/combat/hero_world.h"

namespace {
// A strong hero who is never critical by chance, and a monster of this room before him.
struct RuledRoom : HeroWorld {
    explicit RuledRoom(int rule) : HeroWorld(HeroId::Squire) {
        if (rule != 0) LevelController::get_Instance().offers = {rule};
        hero.modifiers.critChance = {-1};
        hero.attack.baseValue = 1000;
        hero.canAttack = false;
        hero.transform.SetRotation({1, 0, 0, 0});
        monster = EntityList::get_Instance().Spawn(1, {0, 0, 0}).Get<Monster>();
        monster->transform.SetPosition(hero.transform.Position() + Vec3(0, 0, 4));
        monster->gameObject.Get<MonsterStateTimer>()->SetEnabled(false);
        Run(0.2s);
    }
    Ref<Monster> monster;
};
}

static auto LostTo(StatusId status) {
    return [status](RuledRoom& room) -> float {
        room.monster->maxHp = room.monster->hp = 100000;
        room.monster->ApplyStatusHits({status});
        room.Run(3s);
        return 100000 - room.monster->hp;
    };
}
static float LostToCriticalSword(RuledRoom& room) {
    room.monster->maxHp = room.monster->hp = 100000;
    CallAction(room.hero, "SwingStrike", "1_30_1_1");
    return 100000 - room.monster->hp;
}

static const struct {
    int rule;
    std::function<float(RuledRoom&)> measure;
    float share;  // of what it is without the rule
} effectsOfRules[] = {
    {101, [](RuledRoom& room) { return room.monster->maxHp; }, 1.3f},
    {102, [](RuledRoom& room) { return room.monster->attack.current; }, 1.2f},
    {103,
     [](RuledRoom& room) {
         room.monster->ApplyEffect({.kind = EffectKind::Stun, .duration = 1});
         return room.monster->HasStatus(EffectKind::Stun);
     },
     0},
    {104, [](RuledRoom& room) { return room.monster->TakeHit({.amount = 1, .lethal = true}) > 1; }, 0},
    {105, [](RuledRoom& room) { return room.monster->TakeHit({.amount = 10}); }, 0},
    {106, LostToCriticalSword, 0.7f},
    {108, LostTo(StatusId::Burn), 0.5f},
    {109, LostTo(StatusId::Frost), 0.5f},
    {110, LostTo(StatusId::Lightning), 0.5f},
    {111, LostTo(StatusId::Poison), 0.5f},
    {115,
     [](RuledRoom& room) {
         room.monster->TakeHit({.amount = 100000});
         return room.monster->dead ? 1 : 2;
     },
     2},
    {116,
     [](RuledRoom& room) {
         room.hero.dodgeChance = 1;
         return room.hero.RollDodge();
     },
     0},
    {117,
     [](RuledRoom& room) {
         room.hero.RecalcStats();
         return room.hero.actionInterval;
     },
     1.2f},
    {118,
     [](RuledRoom& room) {
         int hits = 0;
         for (int i = 0; i < 2000; ++i) hits += !room.hero.CreateDamage({.isShot = true}).forceMiss;
         return hits;
     },
     0.85f},
};

TEST(HouseRules, EachOfThemIsFelt) {
    std::set<int> tried;
    for (const auto& each : effectsOfRules) {
        const auto result = [&](int rule) {
            RuledRoom room(rule);
            return each.measure(room);
        };
        const float usual = result(0);
        EXPECT_GT(usual, 0) << each.rule;
        EXPECT_NEAR(result(each.rule) / usual, each.share, 0.03f) << each.rule;
        tried.insert(each.rule);
    }
    const TestWorld world("scenes/room.json");
    for (const auto& [id, row] : DataTable<ModifierRow>::get_Rows()) EXPECT_TRUE(tried.contains(id)) << id;
}
