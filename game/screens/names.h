#pragma once

// What the screens call things in assets.

constexpr auto brightTheme = "playroom";  // of the rooms on whose floor cream is hard to read

namespace Prefabs {
constexpr auto buffIcon = "buff icon";
}

namespace Texts {
constexpr auto room = "battle_room";    // number
constexpr auto highestLevel = "battle_highest_level";

// Of the start.
constexpr auto tooOldTitle = "launch_too_old_title", tooOld = "launch_too_old", quit = "launch_quit";
constexpr auto offerTitle = "launch_offer_title", offer = "launch_offer", offerYes = "launch_offer_yes";
constexpr auto updateTitle = "launch_update_title", updateYes = "launch_update_yes", updateNo = "launch_update_no";
constexpr auto downloadDone = "launch_download_done";
}
