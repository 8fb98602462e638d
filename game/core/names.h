#pragma once

// What the presentation calls things in assets.

namespace Prefabs {
constexpr auto popupText = "popup text";
}

// Effects in the pool, besides those of HitEffectKind and UnitEffectKind.
namespace Effects {
constexpr auto hit = "hit/{}";               // HitEffectKind
constexpr auto unit = "unit/{}";             // UnitEffectKind
constexpr auto ability = "ability/{}";       // its id: gained, or at work
constexpr auto collected = "collected/{}";   // DropKind
constexpr auto obstacle = "point/obstacle";  // one breaks
constexpr auto bossEntrance = "boss entrance";
constexpr auto warning = "warning";  // on the floor, where somebody or something comes down
constexpr auto rays = "rays";        // of a monster, as wide and long as they hurt
}

namespace Pictures {
constexpr auto chargeReady = "fill_gold";
constexpr auto chargeWaiting = "fill_teal";
constexpr auto boss = "icons/crowned-skull", elite = "icons/death-skull";  // on their bars
}

namespace Texts {
constexpr auto dodged = "battle_dodged";
constexpr auto blocked = "battle_blocked";
constexpr auto lethal = "battle_lethal";
constexpr auto executed = "battle_executed";
}
