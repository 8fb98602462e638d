#include "game/progress/heroes/upgrades_tab.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"

bool IsUpgradesTabOpen() {
    const LevelRecord* chapter = ConfigTableLoader::GetLevel(1, GameMode::Adventure);
    return GameDataManager::HasFlag(Opened::UpgradesTab) || (chapter && chapter->state == LevelRecord::Completed);
}
