#include "game/screens/home/home_tab_button.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/upgrades_tab.h"
#include "game/progress/shop/shop_chests.h"
#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/ui/popups/shop/names.h"

#include <algorithm>

void HomeTabButton::Refresh(int page, bool isElsewhere) {
    const bool costsGems = RewardVideoOffer::HowToPay(Offers::shopChest) == RewardVideoOffer::Pay::Gems;
    if (page == HomePage::Shop) marker = isElsewhere && !costsGems && IsAnyChestReady();
    if (page == HomePage::Heroes) {
        marker = GameDataManager::CountNewRecords(true) > 0 ||
                 std::ranges::any_of(GameDataManager::GetUnlockedRecordIds(), GameDataManager::HasUnseenUnlock);
        isShaking = marker && isElsewhere;
    }
    if (page == HomePage::Upgrades) marker = isElsewhere && IsUpgradesTabOpen() && GameDataManager::CanAdvanceChapter();
}
