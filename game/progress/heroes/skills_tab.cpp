#include "game/progress/heroes/skills_tab.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"

bool IsSkillsTabOpen() {
    const LevelRecord* chapter = ConfigTableLoader::GetLevel(1, GameMode::Adventure);
    return GameDataManager::HasFlag(Opened::SkillsTab) || (chapter && chapter->state == LevelRecord::Completed);
}
