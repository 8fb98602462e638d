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

// Which sounds go first in a crowd. All others lie between.
namespace Sounds {
constexpr const char* vital[] = {"hero_hurt",  "hero_death",   "revive", "shield_break", "shield_up",  "heart",
                                 "windup",     "charge",       "mark",   "call",         "fuse",       "beam",
                                 "coin",       "gem",          "item",   "level_up",     "reward",     "gain",
                                 "exit_opens", "boss_warning", "chest",  "record",       "reward_rare"};
constexpr const char* trifles[] = {"wall_hit",  "steps",     "hit",       "hit_magic", "hit_Wood",
                                   "hit_Cloth", "hit_Shell", "hit_Metal", "hit_Blade", "burn",
                                   "frost",     "poison",    "puddle",    "reel",      "drip"};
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
