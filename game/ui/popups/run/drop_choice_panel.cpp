#include "game/ui/popups/run/drop_choice_panel.h"
#include "game/combat/hero/ability_offers.h"
#include "game/combat/hero/player_controller.h"
#include "game/data/tables/localization.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/heroes/abilities.h"
#include "game/services/analytics.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/run/names.h"
#include "game/ui/popups/shop/shortage.h"

static bool TakesGems() { return LevelDropTable::GetLevelRow().event == RoomEvent::GemTrade; }

// Three skills and three abilities, if there are that many; or gear and what raises it.
std::vector<LevelDrop> DropChoicePanel::Draw() {
    if (TakesGems()) return LevelDropTable::BuildLevelDrops();
    const RoomEntryRow& row = LevelDropTable::GetLevelRow();
    const int hero = Hero().heroKind;
    std::vector<LevelDrop> goods;
    const std::vector<int> skills = row.DrawSkills(hero, SkillRow::Boon, 3);
    for (const int id : skills) goods.push_back({{}, LevelDrop::Skill, id});
    for (const int id : row.DrawAbilities(hero, 3, skills)) goods.push_back({{}, LevelDrop::Ability, id});
    return goods;
}

int DropChoicePanel::PriceOf(const LevelDrop& drop) {
    switch (drop.kind) {
        case LevelDrop::Skill: return HealthPrice(DataTable<SkillRow>::Need(drop.id).hpFactor);
        case LevelDrop::Ability: return HealthPrice(DataTable<AbilityRow>::Need(drop.id).hpFactor);
        case LevelDrop::Equipment:
            return DataTable<QualityRow>::Need(DataTable<EquipRow>::Need(drop.id).quality).gems * drop.count;
        default: return DataTable<ItemRow>::Need(EquipData::MaterialItem(EquipSlot(drop.id))).gems * drop.count;
    }
}

void DropChoicePanel::Offer() {
    isForGems = TakesGems();
    hasChosen = false;
    about.clear();
    slots.clear();
    for (const LevelDrop& each : Goods()) slots.push_back({CellOf(each), false, each, PriceOf(each)});
}

// In health, each further one costs a bit more.
int DropChoicePanel::TotalPrice() const {
    int price = 0, count = 0;
    for (const Slot& each : slots)
        if (each.isChosen) price += each.price, ++count;
    if (isForGems || count == 0) return price;
    return MostHealthFor(price + furtherCost * (count - 1));
}

void DropChoicePanel::ToggleSlot(int slot) {
    Slot& touched = slots.at(slot);
    touched.isChosen = !touched.isChosen;
    about = touched.isChosen && !isForGems ? touched.cell.about : "";
    hasChosen = std::ranges::any_of(slots, &Slot::isChosen);
    health = TotalPrice();
}

void DropChoicePanel::Refresh() {
    if (isForGems) gems = Price::Of(ItemIds::Gems, TotalPrice());
}

void DropChoicePanel::Confirm() {
    if (!hasChosen) return;
    if (!isForGems) PayHealth(TotalPrice());
    else if (!TakePayment(ItemIds::Gems, TotalPrice())) return;
    std::vector<LevelDrop> bought;
    for (const Slot& each : slots) {
        if (!each.isChosen) continue;
        Analytics::LogEvent("stranger_purchase", static_cast<int>(each.drop.kind), each.drop.id);
        bought.push_back(each.drop);
    }
    PanelManager::ShowToast(Localization::Get(Texts::bought));
    Take(bought);
}
