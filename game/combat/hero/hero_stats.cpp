#include "game/combat/hero/hero_stats.h"
#include "engine/base/rounding.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"

#include <numeric>

static const ItemEffects& Items() { return ItemEffects::get_Instance(); }
static const PlayerSkillSet& Gained() { return PlayerSkillSet::get_Instance(); }

// What lasts for the run.

void HeroStats::ComputeBaseStats() {
    GameDataManager& player = GameDataManager::get_Instance();
    row = &DataTable<HeroRow>::Need(hero.heroKind);
    hasUpgrades = !player.levelRewardsOff;
    std::map<EquipType, StatBonus> worn;
    bonuses = {};
    if (hasUpgrades) {
        worn = EquipData::GetMainTotals();
        bonuses = EquipData::GetAffixTotals();
    }
    const auto ratio = [this](AffixStat stat) { return Bonus(stat).ratio; };
    const auto flat = [this](AffixStat stat) { return Bonus(stat).value; };
    using enum AffixStat;

    const HeroNumbers start = hasUpgrades ? HeroNumbers::Of(hero.heroKind) : ChallengeNumbers();
    maxHpBase = start.health;
    hero.attack.baseValue = start.attack;
    guard = start.guard;
    extraDamageA.baseValue = worn[EquipType::FlyerDamage].value + flat(FlyerDamage);
    extraDamageB.baseValue = worn[EquipType::WalkerDamage].value + flat(WalkerDamage);
    stat5Flat = worn[EquipType::ShotGuard].value + flat(ShotGuard);
    stat6Flat = worn[EquipType::TouchGuard].value + flat(TouchGuard);
    stat23Flat = flat(BossGuard);

    hero.hitCooldown = row->hitCooldown;
    minAttackInterval = row->minAttackInterval;
    pushForce = row->pushForce;
    if (LevelController::get_Instance().mode != GameMode::Endless) {
        coinFactor = 1 + ratio(Coins);
        expFactor = 1 + ratio(Experience);
    }
    levelUpHeal = static_cast<int>(Bought(UpgradeKind::LevelUpHeal) * (ratio(LevelUpHeal) + 1));
    healOnDodge = ratio(DodgeHeal);
    lowHpCritBonus = ratio(LowHealthCrit);
    stat13 = 1 + ratio(BossDamage);
    stat25 = 1 + ratio(HealthShare);
    stat31Flat = flat(KillHeal);
    stat32 = ratio(ShieldTime);
    stat33 = ratio(ShieldPower);
    stat34Flat = flat(KillAttack);
    hero.experience.expNeeded = static_cast<float>(DataTable<LevelUpRow>::Need(1).expNeeded);

    GatherGains();
    hero.maxHp = hero.hp = std::max(FullHealth(), 1);
    RecomputeAll();
}

void HeroStats::RecomputeAll() {
    hero.RefreshHp();
    RecomputeBonusDamage();
    RecomputeStat24();
    RecomputeDodgeChance();
    ComputeStatusMultipliers();
    hero.ApplySpeedFactors();
    hero.RecalcReflect();
    hero.RecalcStats();
    hero.orbs.Refresh();
}

float HeroStats::Bought(UpgradeKind kind) const { return hasUpgrades ? BoughtBonus(*row, kind) : 0; }

// In a run without equipment and upgrades, the challenge says how strong he is.
HeroNumbers HeroStats::ChallengeNumbers() const {
    const GameRoot& root = GameRoot::get_Instance();
    const auto& challenge = DataTable<ChallengeRow>::Need(root.challengeId);
    return {.health = static_cast<int>(row->growthB.at(1) * challenge.health.at(root.challengeStep)),
            .attack = static_cast<int>(row->growthB.at(0) * challenge.attack.at(root.challengeStep))};
}

// What follows from the run.

void HeroStats::RecomputeBonusDamage() { bonusDamage = guard + Items().bonusDamageFlat; }

void HeroStats::RecomputeAttack() {
    const auto& factors = Items().damageFactors;
    float factor = ItemEffects::HasItem(Abilities::rage) ? 2 - hero.HealthShare() : 1;
    factor += hero.charge.Share() * ItemEffects::OwnedValue(Abilities::chargedAttack);
    factor = std::accumulate(factors.begin(), factors.end(), factor, std::multiplies());

    const auto& added = hero.modifiers.flatAttack;
    ResettableValue<int>& attack = hero.attack;
    attack.current = RoundToInt(factor * attack.baseValue + Items().attackFlat + Gained().attackFlat);
    attack.current += std::accumulate(added.begin(), added.end(), hero.experience.killCount * stat34Flat);
    for (ResettableValue<int>* each : {&extraDamageA, &extraDamageB})
        each->current = RoundToInt(factor * each->baseValue);

    RecomputeAttackInterval();
    RecomputeLifesteal();
    hero.RecalcCritChance();
    ComputeDamageReduction();
    ApplySteadyFire();
    attack.current += RoundToInt(ItemEffects::OwnedValue(Abilities::guardAsAttack) * bonusDamage);
    ApplyMood();

    const auto& rates = hero.modifiers.attackRate;
    ScaleAttack(std::accumulate(rates.begin(), rates.end(), 1 + Gained().attackFactor + Items().attackFactorBonus));
    if (ItemEffects::HasItem(Abilities::rapidFire)) ScaleAttack(ItemEffects::ValueOf(Abilities::rapidFire));
    if (PlayerSkillSet::HasPositive(Skills::painfulPower))
        ScaleAttack(DataTable<SkillRow>::Need(Skills::painfulPower).factor);
}

void HeroStats::ScaleAttack(float factor) {
    for (ResettableValue<int>* each : {&hero.attack, &extraDamageA, &extraDamageB})
        each->current = RoundToInt(factor * each->current);
}

void HeroStats::ApplySteadyFire() {
    if (!ItemEffects::HasItem(Abilities::steadyFire)) return;
    if (hero.moving) {
        steadyShots = 0;
        return;
    }
    ScaleAttack(std::max(1 - 0.1f * steadyShots, ItemEffects::ValueOf(Abilities::steadyFire)));
    ++steadyShots;
}

void HeroStats::ApplyMood() {
    if (!PlayerSkillSet::HasPositive(Skills::mood)) return;
    const int change = DataTable<SkillRow>::Need(Skills::mood).amount;
    int& attack = hero.attack.current;
    if (hero.HealthShare() > 0.5f) attack += change;
    if (hero.HealthShare() < 0.5f) attack = std::max(1, attack - change);
}

float HeroStats::UsualInterval() const {
    float interval = row->attackInterval - Items().attackIntervalCut - Gained().attackIntervalCut -
                     Bonus(AffixStat::AttackSpeed).ratio - Bought(UpgradeKind::AttackInterval) / 1000;
    if (ItemEffects::HasItem(Abilities::slowSwings)) interval += 0.2f;
    return interval - ItemEffects::OwnedValue(Abilities::elementSpeed) * hero.attacks.skillEffects.Count() / 1000;
}

bool HeroStats::IsFastest() const {
    constexpr float noticeable = 0.001f;  // seconds
    return ItemEffects::HasItem(Abilities::rapidFire) || UsualInterval() < minAttackInterval + noticeable;
}

void HeroStats::RecomputeAttackInterval() {
    float interval = UsualInterval();
    if (ItemEffects::HasItem(Abilities::steadyFire) && !hero.moving) interval -= 0.1f * steadyShots;
    if (ItemEffects::HasItem(Abilities::rapidFire)) interval = minAttackInterval;
    interval = std::max(interval, minAttackInterval);
    if (const ModifierRow* slow = LevelController::get_Instance().FindModifier(RoomModifiers::slowAttacks))
        interval *= slow->value;
    hero.actionInterval = interval;
}

void HeroStats::ComputeDamageReduction() {
    hero.damageReduction = row->damageReduction + Items().damageReductionBonus + Gained().damageReductionBonus +
                           Bonus(AffixStat::DamageReduction).ratio +
                           (1 - hero.HealthShare()) * ItemEffects::OwnedValue(Abilities::lowHealthGuard);
}

int HeroStats::FullHealth() const {
    return RoundToInt(Items().maxHpFactor * maxHpBase) + Gained().maxHpFlat + Items().maxHpFlat +
           LevelController::get_Instance().runValue;
}

// Whatever the run has taken, 1 stays. He owes nothing beyond that: otherwise his next gain would only pay it back.
void PlayerController::RefreshHp() {
    LevelController::get_Instance().runValue += std::max(1 - stats.FullHealth(), 0);
    const int before = std::exchange(maxHp, stats.FullHealth());
    if (maxHp > before) Heal(maxHp - before);
    Unit::RefreshHp();
}

void PlayerController::RecalcCritChance() {
    critChance.baseValue = stats.row->critChance + Items().critChanceBonus + Gained().critChanceBonus +
                           stats.Bonus(AffixStat::CritChance).ratio +
                           (1 - HealthShare()) * ItemEffects::OwnedValue(Abilities::lowHealthCrit);
    stats.RecomputeCritMultiplier();
    Unit::RecalcCritChance();
}

void HeroStats::RecomputeCritMultiplier() {
    const auto& added = hero.modifiers.critDamage;
    hero.critDamage = std::accumulate(added.begin(), added.end(), 2 + Items().critMultiplierBonus) +
                      Gained().critMultiplierBonus + Bonus(AffixStat::CritDamage).ratio;
    if (hero.hp < RoundToInt(hero.maxHp * 0.5)) hero.critDamage += lowHpCritBonus;
    if (const ModifierRow* weak = LevelController::get_Instance().FindModifier(RoomModifiers::critDamage))
        hero.critDamage *= weak->value;
}

void PlayerController::RecalcReflect() {
    reflect.baseValue = Items().reflectBonus + Gained().reflectBonus + stats.Bonus(AffixStat::Reflect).ratio;
    Unit::RecalcReflect();
}

void HeroStats::RecomputeDodgeChance() {
    const float chance =
        HeroNumbers::dodgeChance + Items().dodgeBonus + Gained().dodgeBonus + Bonus(AffixStat::Dodge).ratio;
    hero.dodgeChance = std::min(0.7f, chance);
}

// The less health, in tenths, the more of his blows heals him.
void HeroStats::RecomputeLifesteal() {
    const int lost = static_cast<int>((1 - hero.HealthShare()) * 10);
    hero.lifesteal = 0.1f * (lost + 1) * ItemEffects::OwnedValue(Abilities::healingBlows);
}
void HeroStats::RecomputeStat24() { stat24Total = Items().stat24Bonus + Bonus(AffixStat::LethalChance).ratio; }

void HeroStats::ComputeStatusMultipliers() {
    const float factor = 1 + ItemEffects::OwnedValue(Abilities::elementDamage) * hero.attacks.skillEffects.Count();
    statusFactors = {{StatusId::Poison, factor + Bonus(AffixStat::Poison).ratio},
                     {StatusId::Burn, factor + Bonus(AffixStat::Burn).ratio},
                     {StatusId::Frost, factor + Bonus(AffixStat::Frost).ratio},
                     {StatusId::Lightning, factor + Bonus(AffixStat::Lightning).ratio}};
}
