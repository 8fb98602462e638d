#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/data/player/game_progress.h"
#include "game/run/level_controller.h"

static std::vector<int> WithoutLast(std::vector<int> list, std::size_t count) {
    list.resize(list.size() - std::min(count, list.size()));
    return list;
}

// Who continues the run enters the room before this one if this one is not cleared. Its draws happen again, so they are
// left out.
void GameProgress::SaveLevelState() {
    const LevelController& run = LevelController::get_Instance();
    const bool isBossRoom = run.level % 10 == 0;
    const bool isFirstOfChapter = (run.roomsPerChapter > 0 ? run.level % run.roomsPerChapter : run.level) == 1;
    const auto save = [](auto& holder, auto value) {
        holder.value = std::move(value);
        Shortcuts::Save(holder);
    };
    GameProgress& saved = Service<GameProgress>();
    save(saved.ownedItems, ItemEffects::get_Instance().ownedIds);
    save(saved.itemCounts, ItemEffects::get_Instance().counts);
    save(saved.skills, PlayerSkillSet::get_Instance().skills);
    save(saved.visitedRooms, WithoutLast(run.visitedRooms, run.roomCleared ? 1 : 2));
    save(saved.recentBosses, WithoutLast(run.recentBosses, isBossRoom ? 1 : 0));
    save(saved.chapterSequence, WithoutLast(run.chapterSequence, isFirstOfChapter && !run.roomCleared ? 1 : 0));
}
