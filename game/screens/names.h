#pragma once

// What the screens call things in assets.

constexpr auto brightTheme = "playroom";  // of the rooms on whose floor cream is hard to read

namespace Prefabs {
constexpr auto buffIcon = "buff icon";
}

namespace Texts {
constexpr auto room = "battle_room";    // number
constexpr auto highestLevel = "battle_highest_level";
}
