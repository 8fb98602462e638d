#include "game/data/player/game_progress.h"

static const std::string runFlag = "run_in_progress";

void GameProgress::Reload() {
    const auto load = [](auto&... holders) { ((holders.value = {}, Shortcuts::Load(holders)), ...); };
    load(ownedItems, itemCounts, skills, visitedRooms, recentBosses, chapterSequence);
    counter.SetDefault(0);
}

void GameProgress::SetFlag(bool value) { SaveStore::Save(runFlag, value); }
bool GameProgress::GetFlag() { return SaveStore::Load<bool>(runFlag); }

void GameProgress::ClearCounter() {
    counter = 0;
    counterValue = 0;
}
