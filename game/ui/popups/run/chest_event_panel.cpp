#include "game/ui/popups/run/chest_event_panel.h"
#include "game/combat/units/names.h"
#include "game/progress/prices.h"
#include "game/save/save_store.h"
#include "game/ui/popups/run/names.h"
#include "game/ui/popups/shop/shortage.h"

static bool SellsSkill() { return LevelDropTable::GetLevelRow().event == RoomEvent::SkillTrade; }

std::vector<LevelDrop> ChestEventPanel::Draw() {
    if (!SellsSkill()) return {DrawAbility()};
    if (TakeFirstTime(SaveKeys::skillTradeKnown) && !PlayerSkillSet::Has(Skills::sureCrits) &&
        !PlayerSkillSet::IsUseless(Skills::sureCrits))
        return {{{}, LevelDrop::Skill, Skills::sureCrits}};
    return {DrawSkill(SkillRow::Boon)};
}

void ChestEventPanel::Offer() {
    isSkill = SellsSkill();
    offer = CellOf(Goods().at(0));
}

void ChestEventPanel::Refresh() {
    free = isSkill ? WayToFree(SaveKeys::freeSkillTaken) : FreeWay::Always;
    price = Price::Of(ItemIds::Gems, GetPrice(Prices::stranger));
}

void ChestEventPanel::Pick() {
    if (free == FreeWay::WithCard && !TakePayment(ItemIds::Gems, price.count)) return;
    if (free == FreeWay::First) SaveStore::Save(SaveKeys::freeSkillTaken, true);
    Take(Goods());
}
