#pragma once

// What the objects of a room are to each other. Assets use the same numbers and words.

namespace Layers {
constexpr int wall = 0;    // and whatever has no other
constexpr int water = 4;   // stops walkers, not shots
constexpr int walker = 8;  // monsters on the ground
constexpr int heroShot = 9;
constexpr int hero = 11;
constexpr int obstacle = 12;
constexpr int flyer = 13;  // monsters in the air
constexpr int monsterShot = 14;
constexpr int groundZone = 15;    // puddles that a ray from above finds
constexpr int freeShot = 16;      // shots that may leave the board
constexpr int heroFreeShot = 20;  // the hero's shots that may leave the board
constexpr int shotSink = 17;      // swallows shots without a trace
constexpr int drop = 18;
constexpr int exit = 19;
}

namespace Tags {
constexpr auto hero = "hero";
constexpr auto monster = "monster";
constexpr auto wall = "wall";
constexpr auto reactingZone = "reacting zone";  // turns into another zone when an igniting one touches it
constexpr auto ignitingZone = "igniting zone";
constexpr auto scaledRadius = "scaled radius";  // particles whose object is named by their radius
}
