#include "game/run/level_controller.h"

#include <fmt/format.h>

#include <algorithm>

std::string RunState::NameOfRoom() const { return fmt::format("{}_{}_{}", MemberName(mode), chapterId, level); }

bool RunState::IsAtEndOfChapter() const {
    const LevelRow* chapter = DataTable<LevelRow>::Get(chapterId);
    return mode != GameMode::Endless && chapter && level >= chapter->stageCount;
}

int LevelController::HazardDamage() const {
    if (MonsterMode() == GameMode::Endless) return LevelStats::Get(std::max(level, 1)).attack;
    const LevelRow* chapter = DataTable<LevelRow>::Get(chapterId);
    return chapter ? ForMode(chapter->statusDamage, MonsterMode()) : 0;
}

const ModifierRow* LevelController::FindModifier(int id) const {
    const bool isInForce = std::find(offers.begin(), offers.end(), id) != offers.end();
    return isInForce ? DataTable<ModifierRow>::Get(id) : nullptr;
}
