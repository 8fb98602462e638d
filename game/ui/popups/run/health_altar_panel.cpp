#include "game/ui/popups/run/health_altar_panel.h"
#include "game/combat/hero/ability_offers.h"
#include "game/combat/hero/names.h"
#include "game/combat/run/item_effects.h"
#include "game/core/sound_manager.h"
#include "game/ui/popups/run/names.h"

// The first one that a player meets has a spare life.
std::vector<LevelDrop> HealthAltarPanel::Draw() {
    const bool isFirst = TakeFirstTime(SaveKeys::altarKnown);
    if (isFirst && !ItemEffects::HasItem(Abilities::spareLife)) return {{{}, LevelDrop::Ability, Abilities::spareLife}};
    const bool isSkill = !isFirst && LevelDropTable::GetLevelRow().DrawKind() == LevelDrop::Skill;
    return {isSkill ? DrawSkill(SkillRow::Boon) : DrawAbility()};
}

void HealthAltarPanel::Offer() {
    offer = CellOf(Goods().at(0));
    cost = MostHealthFor(HealthPrice(altarShare));
}

void HealthAltarPanel::OnAcceptClick() {
    SoundManager::PlaySound(Sounds::altar);
    PayHealth(cost);
    Take(Goods());
}
