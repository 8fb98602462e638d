#include "engine/base/type.h"
#include "game/progress/heroes/abilities.h"
#include "game/progress/heroes/hero_records.h"
#include "game/progress/heroes/hero_tracks.h"
#include "game/progress/heroes/upgrades.h"

void RegisterHeroes(Types& types) {
    types.Add<HeroRow>()
        .Fields<&HeroRow::name, &HeroRow::figure, &HeroRow::price, &HeroRow::sortOrder, &HeroRow::hp,
                &HeroRow::attack>()
        .Fields<&HeroRow::attackInterval, &HeroRow::minAttackInterval, &HeroRow::critChance, &HeroRow::moveSpeed>()
        .Fields<&HeroRow::damageReduction, &HeroRow::hitCooldown, &HeroRow::pushForce>()
        .Fields<&HeroRow::growth, &HeroRow::growthB>()
        .Fields<&HeroRow::upgradeHealth, &HeroRow::upgradeAttack, &HeroRow::upgradeDamage, &HeroRow::introduction>();
    types.Add<HeroRecord, DataObject>().Saved<&HeroRecord::state, &HeroRecord::sequenceActive>();
    types.Add<PlayerLevelRow>()
        .Fields<&PlayerLevelRow::playerExperience, &PlayerLevelRow::heroExperience>()
        .Fields<&PlayerLevelRow::heroUnlocks, &PlayerLevelRow::reward>();
    types.Add<LevelRewardRecord, DataObject>().Saved<&LevelRewardRecord::state>();
    types.Add<AbilityRow>()
        .Fields<&AbilityRow::kind, &AbilityRow::group, &AbilityRow::intValue, &AbilityRow::value, &AbilityRow::adds>()
        .Fields<&AbilityRow::worth, &AbilityRow::hpFactor, &AbilityRow::needs, &AbilityRow::excludes,
                &AbilityRow::maxCountByMode>()
        .Fields<&AbilityRow::enabledByMode, &AbilityRow::lastChapter, &AbilityRow::idleChapters, &AbilityRow::step>();
    types.Add<AbilityRecord, DataObject>().Saved<&AbilityRecord::unlocked, &AbilityRecord::seen>();
    types.Add<PlayerLevelState>().Saved<&PlayerLevelState::level, &PlayerLevelState::experience>();
    types.Add<IdLevelState>().Saved<&IdLevelState::level, &IdLevelState::experience, &IdLevelState::shownLevel>();
    types.Add<UpgradeStepRow>().Fields<&UpgradeStepRow::price, &UpgradeStepRow::kind, &UpgradeStepRow::value>();
    types.Add<UpgradeTrack>().Saved<&UpgradeTrack::count>();
    types.Add<HeroUpgradeRow>().Fields<&HeroUpgradeRow::cost>();
    types.Add<TierRow>().Fields<&TierRow::threshold, &TierRow::rewards>();
    types.Add<TierRecord, DataObject>().Saved<&TierRecord::claimedHeroes>();
}
