#include "game/ui/popups/gear/inventory_view.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gear/gear_actions.h"

void InventoryView::Awake() {
    Watch({Events::equipmentChanged},
          [this] { pieces = ListViews(EquipData::ListItems({}), ListItemView::Mode::Look); });
    Watch({Events::itemsChanged}, [this] {
        items.clear();
        for (const int id : GameDataManager::GetOwnedItems())
            items.push_back(ItemCell(id, GameDataManager::GetItemCount(id)));
    });
}

void InventoryView::OnTileClicked(int piece) { OpenGear(*pieces.at(piece).piece); }

void InventoryView::OnItemClicked(int item) {
    const RewardCell& cell = items.at(item);
    PanelManager::PushPanel<ItemDetailPanel>(PanelId::ItemDetail).Show(cell.item, cell.count);
}

void ItemDetailPanel::Show(int item, int count) { cell = ItemCell(item, count); }
