#include "engine/base/random.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/core/sound_manager.h"
#include "game/run/level_controller.h"

// What the hero's hits are made of.

DamageInfo PlayerController::CreateDamage(const DamageSettings& settings) {
    RecalcStats();
    DamageInfo damage{.amount = settings.amount != 0 ? settings.amount : attack.current,
                      .source = this,
                      .allowLifesteal = true,
                      .bonusVsKind1 = stats.extraDamageB.current,
                      .bonusVsKind2 = stats.extraDamageA.current,
                      .displayMode = settings.displayMode};
    damage.SetKind(HitKind::Attack);
    const LevelController& level = LevelController::get_Instance();
    if (PlayerSkillSet::Has(Skills::bossHunter))
        damage.bonusVsBoss = DataTable<SkillRow>::Need(Skills::bossHunter).amount * (level.level / 20);
    if (settings.isShot) damage = stats.ApplyMissAndBonuses(true, std::move(damage));

    const bool isLight = settings.displayMode == DisplayMode::Light,
               isHeavy = settings.displayMode == DisplayMode::Heavy;
    if (isLight) damage.Scale(stats.lightScale);
    if (isHeavy) damage.Scale(stats.heavyScale);
    if (isHeavy && ItemEffects::HasItem(Abilities::heavyStun))
        damage.effect = {.kind = EffectKind::Stun,
                         .duration = DataTable<AbilityRow>::Need(Abilities::heavyStun).intValue / 1000.0f};
    if ((isLight || isHeavy) && heroKind == HeroId::Jester) {
        const char* sound = isLight ? Sounds::lightStrike : Sounds::heavyStrike;
        damage.onHit.Add([sound] { SoundManager::PlaySound(sound); });
        damage.hitFx = UnitEffectKind::Strike;
    }
    damage.statusId = settings.statusId;
    damage.Scale(stats.StatusFactor(settings.statusId));
    return damage;
}

float HeroStats::StatusFactor(StatusId id) const {
    const auto factorIn = [id](const std::map<StatusId, float>& factors) {
        const auto found = factors.find(id);
        return found == factors.end() ? 1 : found->second;
    };
    return factorIn(PlayerSkillSet::get_Instance().statusFactors) * factorIn(statusFactors);
}

DamageInfo HeroStats::ApplyMissAndBonuses(bool consume, DamageInfo damage) {
    const ModifierRow* fog = LevelController::get_Instance().FindModifier(RoomModifiers::misses);
    float missChance = fog ? fog->value : 0;
    if (PlayerSkillSet::HasPositive(Skills::misses)) {
        missChance += PlayerSkillSet::get_Instance().missChance;
        if (lastShotMissed) damage.Scale(DataTable<SkillRow>::Need(Skills::misses).stackFactor + 1);
    }
    if (consume) lastShotMissed = damage.forceMiss = Service<Random>().Chance(missChance);

    if (shotCounter > 5 && shotCounter % 5 == 1) {
        if (PlayerSkillSet::Has(Skills::critEverySixth)) {
            damage.critMultiplier = hero.critDamage;
            if (consume) PlayerSkillSet::NotifyChanged(Skills::critEverySixth);
        }
        if (ItemEffects::HasItem(Abilities::stunningSixth)) {
            damage.effect.kind = EffectKind::Stun;
            damage.effect.duration = ItemEffects::ValueOf(Abilities::stunningSixth);
        }
    }
    if (hero.charges116 > 0) {
        damage.critMultiplier = hero.critDamage;
        if (consume) {
            hero.SetCharges116(hero.charges116 - 1);
            PlayerSkillSet::NotifyChanged(Skills::sureCrits);
        }
    }
    damage.Scale(ShotFactor());
    if (consume) ++shotCounter;
    return damage;
}

float HeroStats::ShotFactor() const {
    const int stacks = ItemEffects::get_Instance().stackCount1013;
    if (stacks < 1 || shotCounter % 3 != 1) return 1;
    return ItemEffects::ValueOf(Abilities::strongThird) * stacks + 1;
}
