#include "game/ui/popups/run/health_altar_panel.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/core/sound_manager.h"
#include "game/ui/popups/run/names.h"

// The first one that a player meets has a spare life.
std::vector<LevelDrop> HealthAltarPanel::Draw() {
    const RoomEntryRow& row = LevelDropTable::GetLevelRow();
    const int hero = Hero().heroKind;
    const bool isFirst = IsFirst(SaveKeys::altarKnown);
    if (isFirst && !ItemEffects::HasItem(Abilities::spareLife)) return {{{}, LevelDrop::Ability, Abilities::spareLife}};
    if (!isFirst && row.DrawKind() == LevelDrop::Skill)
        for (const int skill : row.DrawSkills(hero, SkillRow::Boon, 1)) return {{{}, LevelDrop::Skill, skill}};
    return {{{}, LevelDrop::Ability, row.DrawAbilities(hero, 1).at(0)}};
}

void HealthAltarPanel::Offer() {
    offer = CellOf(Goods().at(0));
    cost = MostHealthFor(HealthPrice(0.2f));
}

void HealthAltarPanel::OnAcceptClick() {
    SoundManager::PlaySound(Sounds::altar);
    PayHealth(cost);
    Take(Goods());
}
