#include "game/ui/popups/run/chest_event_panel.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/save/save_store.h"
#include "game/ui/popups/run/names.h"
#include "game/ui/popups/shop/shortage.h"

static bool SellsSkill() { return LevelDropTable::GetLevelRow().event == RoomEvent::SkillTrade; }

std::vector<LevelDrop> ChestEventPanel::Draw() {
    const RoomEntryRow& row = LevelDropTable::GetLevelRow();
    const int hero = Hero().heroKind;
    if (SellsSkill()) {
        if (IsFirst(SaveKeys::skillTradeKnown) && !PlayerSkillSet::Has(Skills::sureCrits))
            return {{{}, LevelDrop::Skill, Skills::sureCrits}};
        for (const int skill : row.DrawSkills(hero, SkillRow::Boon, 1)) return {{{}, LevelDrop::Skill, skill}};
    }
    return {{{}, LevelDrop::Ability, row.DrawAbilities(hero, 1).at(0)}};  // or he has all skills
}

void ChestEventPanel::Offer() {
    isSkill = SellsSkill();
    offer = CellOf(Goods().at(0));
}

void ChestEventPanel::Refresh() {
    constexpr int gems = 10;
    free = isSkill ? WayToFree(SaveKeys::freeSkillTaken) : FreeWay::Always;
    price = Price::Of(ItemIds::Gems, gems);
}

void ChestEventPanel::Pick() {
    if (free == FreeWay::WithCard && !TakePayment(ItemIds::Gems, price.count)) return;
    if (free == FreeWay::First) SaveStore::Save(SaveKeys::freeSkillTaken, true);
    Take(Goods());
}
