#include "game/run/level_controller.h"

#include <fmt/format.h>

#include <algorithm>

std::string RunState::NameOfRoom() const { return fmt::format("{}_{}_{}", MemberName(mode), chapterId, level); }

const ModifierRow* LevelController::FindModifier(int id) const {
    const bool isInForce = std::find(offers.begin(), offers.end(), id) != offers.end();
    return isInForce ? DataTable<ModifierRow>::Get(id) : nullptr;
}
