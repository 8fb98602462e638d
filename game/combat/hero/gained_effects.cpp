#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/framework/event_bus.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"

#include <fmt/format.h>

// What each ability and each skill does. An ability that only adds its number says so in its row. Those that stand in
// neither list are looked up where they take effect: see names.h.

namespace {
struct OwnedAbility {
    const AbilityRow& row;
    const OwnedItem& owned;
    ItemBonuses& sum;
    PlayerController& hero;
};
struct OwnedSkill {
    const SkillRow& row;
    int steps;  // twenties of rooms, when it came
    SkillBonuses& sum;
    PlayerController& hero;
};
using Items = ItemBonuses;
using Skill = SkillBonuses;
}

// Adds a number of its row to one of the sums.
template <class Sum, class T, class Row, class Number>
static auto Add(T Sum::*field, Number Row::*number, float times = 1) {
    return [=](const auto& gain) { gain.sum.*field += static_cast<T>(times * gain.row.*number); };
}
static void AddOwnAttack(const OwnedAbility& gain) {  // a share of the hero's own, in whole points
    gain.sum.attackFlat += static_cast<int>(gain.row.value * gain.hero.attack.baseValue);
}
static auto AddAttack(int Items::*field) {  // the same for one of his weapons, rounded
    return
        [=](const OwnedAbility& gain) { gain.sum.*field += RoundToInt(gain.row.value * gain.hero.attack.baseValue); };
}
static auto AddAmount(int Items::*field) {  // what the room has given
    return [=](const OwnedAbility& gain) { gain.sum.*field += gain.owned.amount; };
}
static void Scale(const OwnedAbility& gain) { gain.sum.damageFactors.push_back(gain.row.value); }
static auto MoreShots(int Items::*field) {
    return [=](const OwnedAbility& gain) {
        ++(gain.sum.*field);
        Scale(gain);
    };
}
static auto Carry(StatusId status) {
    return [=](const OwnedAbility& gain) { gain.hero.shooting.statusIds.push_back(status); };
}
static auto SometimesThrow(const HitEffect& effect) {
    return [=](const OwnedAbility& gain) { gain.sum.shotVariants.push_back({effect, gain.row.value}); };
}
static auto SpecialAfter(float seconds) {
    return [=](const OwnedAbility& gain) { gain.hero.attacks.specialCooldownBase = seconds; };
}
static auto Element(int number, EffectKind kind, const char* prefab = "") {
    return [=](const OwnedAbility& gain) {
        gain.hero.attacks.skillEffects[number] = {
            .kind = kind, .value = gain.row.value, .level = gain.row.step, .prefab = prefab};
    };
}
// Where the smith's bombs fall.
static auto LeavePuddle(StatusId status, float seconds) {
    return [=, prefab = fmt::format(Prefabs::puddle, MemberName(status))](const OwnedAbility& gain) {
        gain.hero.shooting.extraBlasts.push_back({prefab, gain.row.value, seconds, status});
    };
}
static auto ImprovePuddle(StatusId status, float LobbedBomb::ExtraBlast::*number) {
    return [=](const OwnedAbility& gain) {
        for (LobbedBomb::ExtraBlast& each : gain.hero.shooting.extraBlasts)
            if (each.status == status) each.*number += gain.row.value;
    };
}
static void Pierce(const OwnedAbility& gain) { gain.hero.shooting.penetration = gain.row.value; }

using AbilityEffect = std::function<void(const OwnedAbility&)>;
static std::map<int, AbilityEffect> ListAbilities() {
    std::map<int, AbilityEffect> effects = {
        // For everybody.
        {2, AddOwnAttack},
        {509, AddOwnAttack},

        // The squire.
        {Abilities::strongThird, [](const OwnedAbility& gain) { ++gain.sum.stackCount1013; }},
        {1020, AddAttack(&Items::bonus1020)},
        {1021, AddAttack(&Items::bonus1021)},

        // The lamplighter.
        {2003, Pierce},
        {2004, MoreShots(&Items::count2004)},
        {2005, MoreShots(&Items::frontShots)},
        {2006, MoreShots(&Items::backShots)},
        {2007, MoreShots(&Items::diagonalShots)},
        {2008, MoreShots(&Items::sideShots)},
        {2009, Carry(StatusId::Poison)},
        {2010, Carry(StatusId::Burn)},
        {2011, Carry(StatusId::Frost)},
        {2012, Carry(StatusId::Lightning)},
        {Abilities::firstShot, SpecialAfter(2)},
        {Abilities::strongPush,
         [](const OwnedAbility& gain) {
             gain.sum.attackIntervalCut -= 0.1f;
             gain.hero.stats.minAttackInterval = gain.row.value;
         }},

        // The smith.
        {3001,
         [](const OwnedAbility& gain) {
             gain.hero.attacks.burstPattern = {1};  // throws twice
             gain.hero.attacks.burstCount = 1;
             Scale(gain);
         }},
        {3002,
         [](const OwnedAbility& gain) {
             gain.sum.attackRangeBonus += 500;  // the whole board
             gain.hero.targeting.targetLast = true;
         }},
        {3007, MoreShots(&Items::count3007)},
        {3011, Scale},
        {Abilities::aimAtAll, SpecialAfter(3)},
        {3028, SometimesThrow({.kind = EffectKind::Stun, .duration = 1})},
        {3029, SometimesThrow({.kind = EffectKind::Confuse, .duration = 1})},
        {3030, SometimesThrow({.kind = EffectKind::Slow, .duration = 2})},
        {3031, SometimesThrow({.kind = EffectKind::Pull, .value = 20, .duration = 0.8f})},
        {Abilities::fanOfBombs, SpecialAfter(3)},

        // The stargazer.
        {4001, Carry(StatusId::Poison)},
        {4002, Carry(StatusId::Burn)},
        {4003, Carry(StatusId::Frost)},
        {4004, Carry(StatusId::Lightning)},
        {Abilities::aimAtNearest,
         [](const OwnedAbility& gain) {
             gain.hero.shooting.layer = Layers::heroFreeShot;
             Scale(gain);
         }},
        {4006, Pierce},
        {4007, MoreShots(&Items::count2004)},
        {Abilities::quickElements,
         [](const OwnedAbility& gain) {
             gain.hero.attacks.specialCooldownBase -= gain.row.intValue / 1000.0f;
             Scale(gain);
         }},
        {Abilities::twinElements, Scale},
        {4034,
         [](const OwnedAbility& gain) {
             gain.sum.damageFactors.push_back(1 + gain.row.value);
             gain.sum.damageReductionBonus -= gain.row.value / 2;
         }},
        {4035,
         [](const OwnedAbility& gain) {
             gain.sum.damageFactors.push_back(1 - gain.row.value);
             gain.sum.damageReductionBonus += gain.row.value;
             gain.sum.maxHpFactor += gain.row.value;
         }},
        {4036,
         [](const OwnedAbility& gain) {
             gain.sum.maxHpFactor -= gain.row.value;
             gain.sum.bonus2018 += gain.row.intValue;
         }},

        // The jester.
        {5007, [](const OwnedAbility& gain) { gain.hero.charge.gainFactor += gain.row.value; }},
        {5009, [](const OwnedAbility& gain) { gain.hero.charge.drainScale *= 1 - gain.row.value; }},
        {5013, [](const OwnedAbility& gain) { gain.hero.stats.heavyScale += gain.row.value; }},
        {5014, [](const OwnedAbility& gain) { gain.hero.stats.lightScale += gain.row.value; }},
        {5023, [](const OwnedAbility& gain) { gain.hero.charge.burstDrainFactor -= gain.row.value; }},
        {5024, [](const OwnedAbility& gain) { gain.hero.channels.spinHitInterval -= gain.row.value; }},

        // From rooms.
        {20002, [](const OwnedAbility& gain) { gain.sum.dodgeBonus += gain.owned.floatAmount; }},
    };
    for (const int id : {10001, 15001, 20001}) effects[id] = AddAmount(&Items::attackFlat);
    for (const int id : {10002, 15002, 20003}) effects[id] = AddAmount(&Items::maxHpFlat);
    for (const int id : {10003, 15003, 20004}) effects[id] = AddAmount(&Items::bonusDamageFlat);
    for (int i = 0; i < 4; ++i) {
        const auto status = static_cast<StatusId>(static_cast<int>(StatusId::Poison) + i);
        effects[3003 + i] = LeavePuddle(status, status == StatusId::Frost ? 2 : 1);
        effects[3018 + 2 * i] = ImprovePuddle(status, &LobbedBomb::ExtraBlast::duration);
        effects[3019 + 2 * i] = ImprovePuddle(status, &LobbedBomb::ExtraBlast::damageFactor);
    }
    for (int step = 0; step < 5; ++step) {  // later ones take the place of those before
        effects[Abilities::comets + step] = Element(0, EffectKind::Comet);
        effects[Abilities::shields + step] = Element(1, EffectKind::Shield);
        effects[Abilities::beams + step] = Element(2, EffectKind::Fan);
        effects[Abilities::rings + step] = Element(3, EffectKind::Ring, Prefabs::ringStar);
    }
    return effects;
}

static auto AddHealth(float times) {  // a share of the hero's own
    return [=](const OwnedSkill& gain) {
        gain.sum.maxHpFlat += RoundToInt(times * gain.row.factor * gain.hero.stats.maxHpBase);
    };
}
static auto AddSteps(int Skill::*field) {
    return [=](const OwnedSkill& gain) { gain.sum.*field += gain.row.amount * gain.steps; };
}
static auto Strengthen(float SkillRow::*number) {
    return [=](const OwnedSkill& gain) {
        gain.sum.statusFactors.try_emplace(gain.row.statusKind, 1.0f).first->second += gain.row.*number;
    };
}
static auto Both(auto one, auto other) {
    return [=](const OwnedSkill& gain) { one(gain), other(gain); };
}

using SkillEffect = std::function<void(const OwnedSkill&)>;
static std::map<int, SkillEffect> ListSkills() {
    constexpr auto factor = &SkillRow::factor, second = &SkillRow::stackFactor;
    constexpr auto amount = &SkillRow::amount;
    return {
        {105, AddHealth(1)},
        {106, Add(&Skill::critChanceBonus, factor)},
        {107, Add(&Skill::attackFactor, factor)},
        {108, Add(&Skill::attackFactor, factor)},
        {109, Add(&Skill::attackFactor, factor)},
        {110, Strengthen(factor)},
        {111, Strengthen(factor)},
        {112, Strengthen(factor)},
        {113, Strengthen(factor)},
        {114, Add(&Skill::healBonus, factor)},
        {117, AddHealth(1)},
        {119, Add(&Skill::damageReductionBonus, factor)},
        {121, Add(&Skill::reflectBonus, factor)},
        {122, Add(&Skill::dodgeBonus, factor)},

        {501, Both(Add(&Skill::damageReductionBonus, factor, -1), Add(&Skill::dodgeBonus, second))},
        {502, Add(&Skill::attackFactor, second)},
        {504, Add(&Skill::missChance, factor)},
        {505, Both(AddHealth(-1), Add(&Skill::moveSpeedBonus, amount))},
        {506, Both(AddHealth(-1), Strengthen(second))},
        {507, Add(&Skill::attackFactor, factor, -1)},
        {508, Add(&Skill::attackFactor, factor, -1)},
        {509, Add(&Skill::critChanceBonus, factor, -1)},
        {511, Add(&Skill::healBonus, factor, -1)},
        {512, Both(Add(&Skill::attackIntervalCut, amount, -0.001f), Add(&Skill::critMultiplierBonus, second))},

        {1001, [](const OwnedSkill& gain) { gain.hero.stats.executeChance += gain.row.factor; }},
        {1004, [](const OwnedSkill& gain) { gain.hero.attacks.specialCooldownBase -= 0.5f; }},
        {1005, [](const OwnedSkill& gain) { gain.hero.charge.drainScale *= 1 - gain.row.factor; }},
        {2008, AddSteps(&Skill::attackFlat)},
        {2009, AddSteps(&Skill::maxHpFlat)},
    };
}

bool HeroStats::HasElement(StatusId id) const {
    const auto sign = [&](HeroElements::Element element, int fromStep = 1) {
        const HitEffect* known = hero.attacks.skillEffects.Find(element);
        return known && known->level >= fromStep;
    };
    const bool hasSign = (id == StatusId::Burn && sign(HeroElements::Comet)) ||
                         (id == StatusId::Frost && sign(HeroElements::Shield, 2)) ||  // as it breaks
                         (id == StatusId::Lightning && sign(HeroElements::Lightning)) ||
                         (id == StatusId::Poison && sign(HeroElements::Poison));
    return hasSign || HeroOrbs::HasAny(id) || std::ranges::count(hero.shooting.statusIds, id) > 0 ||
           std::ranges::count(hero.shooting.extraBlasts, id, &LobbedBomb::ExtraBlast::status) > 0;
}

// Each pact that comes after skill 508 adds critical hits, up to a fifth.
static float CritChanceOfPacts(const PlayerSkillSet& owned) {
    constexpr int crookedDeal = 508;
    float chance = 0;
    bool counts = false;
    for (const auto& [id, count] : owned.skills) {
        const SkillRow* row = DataTable<SkillRow>::Get(id);
        if (counts && row && row->kind == SkillRow::Pact)
            chance += static_cast<float>(DataTable<SkillRow>::Need(crookedDeal).amount);
        counts = counts || id == crookedDeal;
    }
    return std::min(chance, 0.2f);
}

// As he was before the run gave him anything.
static void Forget(PlayerController& hero) {
    hero.stats.minAttackInterval = hero.stats.row->minAttackInterval;
    hero.stats.lightScale = hero.stats.heavyScale = 1;
    hero.stats.executeChance = 0;
    hero.targeting.targetLast = false;
    hero.attacks.specialCooldownBase = hero.heroKind == HeroId::Stargazer ? 2 : -1;
    hero.attacks.skillEffects.Clear();
    hero.channels.spinHitInterval = 0.3f;
    hero.attacks.burstPattern.clear();
    hero.shooting.statusIds.clear();
    hero.shooting.extraBlasts.clear();
    hero.shooting.penetration = 0;
    hero.shooting.layer = Layers::heroShot;
    hero.charge.gainFactor = hero.charge.burstDrainFactor = hero.charge.drainScale = 1;
}

static void AddNumber(const AbilityRow& row, ItemBonuses& sums) {
    void* owner = &sums;
    const Type::Field* sum = TypeOf<ItemBonuses>().FindField(owner, row.adds);
    if (!sum) return Log(fmt::format("tables/abilities.json: {}.adds: there is no {}", row.id, row.adds));
    Value now;
    sum->kind->copy(sum->find(owner), now);
    if (now.Get<std::int64_t>()) *static_cast<int*>(sum->find(owner)) += row.intValue;
    else *static_cast<float*>(sum->find(owner)) += row.value + row.intValue / 1000.0f;
}

void HeroStats::GatherGains() {
    static const std::map<int, AbilityEffect> abilities = ListAbilities();
    static const std::map<int, SkillEffect> skills = ListSkills();
    Forget(hero);
    ItemEffects& items = ItemEffects::get_Instance();
    static_cast<ItemBonuses&>(items) = {};
    // By their numbers, in whatever order they came: what improves another one follows it, and so do later steps.
    for (const auto& [id, owned] : std::map(items.counts.begin(), items.counts.end())) {
        const AbilityRow* row = DataTable<AbilityRow>::Get(id);
        const auto effect = abilities.find(id);
        if (!row) continue;
        const int times = row->kind == AbilityRow::RoomReward ? 1 : owned.count;
        for (int i = 0; i < times; ++i) {
            if (!row->adds.empty()) AddNumber(*row, items);
            if (effect != abilities.end()) effect->second({*row, owned, items, hero});
        }
    }
    items.critChanceBonus = std::min(items.critChanceBonus, 0.5f);

    PlayerSkillSet& learnt = PlayerSkillSet::get_Instance();
    static_cast<SkillBonuses&>(learnt) = {};
    for (const auto& [id, count] : learnt.skills) {
        const SkillRow* row = DataTable<SkillRow>::Get(id);
        const auto effect = skills.find(id);
        if (row && effect != skills.end()) effect->second({*row, learnt.gainLevels[id] / 20, learnt, hero});
    }
    learnt.critChanceBonus += CritChanceOfPacts(learnt);

    hero.attacks.SetRangeBonus(items.attackRangeBonus);
    if (hero.heroKind == HeroId::Squire) hero.attacks.SetBurstPattern(ItemEffects::HasItem(Abilities::slowSwings));
    Physics& physics = Service<Physics>();
    physics.IgnoreLayers(Layers::hero, Layers::obstacle, HeroFooting::CrossesObstacles());
    physics.IgnoreLayers(Layers::hero, Layers::water, HeroFooting::CrossesWater());
}

void ItemEffects::Rebuild() {
    const Ref<PlayerController>& hero = GameRoot::get_Instance().hero;
    if (!hero || !hero->hpBar) return;  // his start will do it
    hero->stats.GatherGains();
    hero->stats.RecomputeAll();
}

void ItemEffects::Apply(int id, float amount) {
    const AbilityRow& row = DataTable<AbilityRow>::Need(id);
    if (id == Abilities::healing) {
        Hero().Heal(RoundToInt(row.value * Hero().stats.maxHpBase));
    } else if (id == Abilities::hotSoup) {
        Hero().Heal(static_cast<int>(amount));
    } else {
        get_Instance().Book(id, amount);
        Rebuild();
    }
    EventBus::Send(Events::abilityGained, id);
}

std::optional<float> ItemEffects::GetModeBonus(int id) {
    const LevelController& run = LevelController::get_Instance();
    const PlayerController& hero = Hero();
    const AbilityRow& row = DataTable<AbilityRow>::Need(id);
    if (row.kind != AbilityRow::RoomReward || ForMode(row.enabledByMode, run.mode) == 0) return {};
    const auto roughly = [](float spread, float amount) {
        return std::trunc(Service<Random>().Range(1 - spread, 1 + spread) * amount);
    };
    const int forties = (run.level - 10) / 40;
    switch (id) {
        case 10001:
        case 10003: return roughly(0.1f, (forties * 0.02f + 1) * row.intValue);
        case 10002: return roughly(0.1f, (forties * 0.03f + 1) * row.intValue);
        case 15001:
        case 15002:
        case 15003: return roughly(0.1f, static_cast<float>(row.intValue * ((run.pendingJumpLevel - 10) / 40)));
        case 20001: return roughly(0.2f, 0.1f * hero.attack.baseValue);
        case 20002: return row.value;
        case 20003: return roughly(0.2f, 0.1f * hero.stats.maxHpBase);
        case 20004: return roughly(0.2f, (run.chapterId * 0.5f + 1) * 20);
        case 20005: return RoundToInt(row.value * hero.maxHp);
        default: return {};
    }
}
