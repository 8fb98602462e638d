#pragma once

#include "game/ui/shows.h"

// A copy of a list's cell flies above everything to a counter or another cell, so no list cuts it off. The cell stays.
void FlyCell(
    const Row& cell, GameObject& to, float delay = 0, const std::function<void()>& landed = [] {});

Vec3 MiddleOf(const GameObject& object);  // of its rectangle, in the world
