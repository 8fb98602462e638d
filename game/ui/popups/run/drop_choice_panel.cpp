#include "game/ui/popups/run/drop_choice_panel.h"
#include "game/combat/hero/player_controller.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/abilities.h"
#include "game/services/analytics.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/run/names.h"
#include "game/ui/popups/shop/shortage.h"

void DropChoicePanel::Offer() {
    isForGems = LevelDropTable::GetLevelRow().event == RoomEvent::GemTrade;
    slots.clear();
    hasChosen = false;
    if (!isForGems) return OfferSkills();
    for (const LevelDrop& drop : LevelDropTable::BuildLevelDrops()) {
        const bool isGear = drop.kind == LevelDrop::Equipment;
        const int each = isGear ? DataTable<QualityRow>::Need(DataTable<EquipRow>::Need(drop.id).quality).gems
                                : DataTable<ItemRow>::Need(ItemIds::materials[drop.id - 1]).gems;
        slots.push_back({CellOf(drop), false, drop, each * drop.count});
    }
}

// Three skills and three abilities, if there are so many.
void DropChoicePanel::OfferSkills() {
    const RoomEntryRow& row = LevelDropTable::GetLevelRow();
    const int hero = Hero().heroKind;
    const auto add = [this](const LevelDrop& drop, float share) {
        const bool isKnown = std::ranges::any_of(
            slots, [&](const Slot& each) { return each.drop.kind == drop.kind && each.drop.id == drop.id; });
        if (!isKnown) slots.push_back({CellOf(drop), false, drop, HealthPrice(share)});
    };
    for (const int id : row.DrawSkills(hero, SkillRow::Boon, 3))
        add({{}, LevelDrop::Skill, id}, DataTable<SkillRow>::Need(id).hpFactor);
    for (const int id : row.DrawAbilities(hero, 3))
        add({{}, LevelDrop::Ability, id}, DataTable<AbilityRow>::Need(id).hpFactor);
}

// In health, each further one costs a bit more.
int DropChoicePanel::TotalPrice() const {
    constexpr int perFurther = 50;
    int price = 0, count = 0;
    for (const Slot& each : slots)
        if (each.isChosen) price += each.price, ++count;
    if (isForGems || count == 0) return price;
    return MostHealthFor(price + perFurther * (count - 1));
}

void DropChoicePanel::ToggleSlot(int slot) {
    slots.at(slot).isChosen = !slots.at(slot).isChosen;
    hasChosen = std::ranges::any_of(slots, &Slot::isChosen);
    health = TotalPrice();
    gems = Price::Of(ItemIds::Gems, TotalPrice());
}

void DropChoicePanel::Confirm() {
    if (!hasChosen) return;
    if (!isForGems) PayHealth(TotalPrice());
    else if (!GameDataManager::AddGems(-TotalPrice(), true)) return ShowShortage(ItemIds::Gems);
    std::vector<LevelDrop> bought;
    for (const Slot& each : slots) {
        if (!each.isChosen) continue;
        Analytics::LogEvent("stranger_purchase", static_cast<int>(each.drop.kind), each.drop.id);
        bought.push_back(each.drop);
    }
    PanelManager::ShowToast(Localization::Get(Texts::bought));
    Take(bought);
}
