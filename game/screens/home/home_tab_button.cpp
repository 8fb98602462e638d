#include "game/screens/home/home_tab_button.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/shop_chests.h"
#include "game/progress/skills_tab.h"
#include "game/save/save_store.h"
#include "game/screens/home/names.h"

void HomeTabButton::Refresh(HomePage page, bool isElsewhere) {
    if (page == HomePage::Shop) marker = isElsewhere && IsAnyChestFree();
    if (page == HomePage::Heroes) {
        badge = GameDataManager::CountNewRecords(true) > 0 || GameDataManager::HasUnseenUnlock();
        isShaking = badge && isElsewhere;
    }
    if (page == HomePage::Skills) {
        const bool isOpen = IsSkillsTabOpen();
        marker = isElsewhere && isOpen && GameDataManager::CanAdvanceChapter();
        isLocked |= !isOpen;
        if (!isOpen || SaveStore::Load<bool>(SaveKeys::skillsShown)) return;
        SaveStore::Save(SaveKeys::skillsShown, true);
        isLocked = isOpening = true;  // the lock shakes and vanishes, and its clip calls EndUnlock
    }
}
