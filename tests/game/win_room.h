#pragma once

#include "game/combat/units/entity_list.h"

// At once nobody is left to fight. No monster leaves anything.
inline void WinRoom() {
    for (const auto& each : EntityList::get_Instance().units) each->dead = true;
    EntityList::get_Instance().Find();
}
