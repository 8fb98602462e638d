#pragma once

#include "game/combat/units/entity_list.h"
#include "game/run/level_controller.h"

// At once nobody is left to fight. No monster leaves anything.
inline void WinRoom() {
    for (const auto& each : EntityList::get_Instance().units) each->dead = true;
    LevelController::get_Instance().OnRoomCleared();
}
