#pragma once

// What the upgrades call things in assets.

namespace Parts {
constexpr auto pictures = "Window/Pictures";  // of a reel
constexpr auto board = "Board";
constexpr auto slot = "Board/{}";  // an UpgradeKind
}

namespace Sounds {
constexpr auto reel = "reel", reelStop = "reel_stop";
constexpr auto upgrade = "upgrade";         // a step is paid
constexpr auto upgradeGained = "level_up";  // the step has arrived
}
