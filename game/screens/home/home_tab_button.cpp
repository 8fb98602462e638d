#include "game/screens/home/home_tab_button.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/upgrades_tab.h"
#include "game/progress/shop/shop_chests.h"

#include <algorithm>

void HomeTabButton::Refresh(HomePage page, bool isElsewhere) {
    if (page == HomePage::Shop) marker = isElsewhere && IsAnyChestFree();
    if (page == HomePage::Heroes) {
        badge = GameDataManager::CountNewRecords(true) > 0 ||
                std::ranges::any_of(GameDataManager::GetUnlockedRecordIds(), GameDataManager::HasUnseenUnlock);
        isShaking = badge && isElsewhere;
    }
    if (page == HomePage::Upgrades) {
        const bool isOpen = IsUpgradesTabOpen();
        marker = isElsewhere && isOpen && GameDataManager::CanAdvanceChapter();
        isLocked |= !isOpen;
    }
}
