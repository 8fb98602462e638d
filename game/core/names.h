#pragma once

// What the presentation calls things in assets.

namespace Prefabs {
constexpr auto popupText = "popup text";
}

namespace Pictures {
constexpr auto chargeReady = "bars/charge_ready";
constexpr auto chargeWaiting = "bars/charge";
}
