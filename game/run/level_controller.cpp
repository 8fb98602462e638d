#include "game/run/level_controller.h"

#include <algorithm>

const ModifierRow* LevelController::FindModifier(int id) const {
    const bool isInForce = std::find(offers.begin(), offers.end(), id) != offers.end();
    return isInForce ? DataTable<ModifierRow>::Get(id) : nullptr;
}
