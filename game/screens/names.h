#pragma once

// What the screens call things in assets.

namespace Texts {
constexpr auto room = "battle_room";    // number
constexpr auto level = "common_level";  // number
constexpr auto emptyPockets = "results_nothing";
constexpr auto highestLevel = "battle_highest_level";
}
