#pragma once

// The pages of the home screen, from left to right. Events::openPage leads the player there.
namespace HomePage {
enum : int { Shop, Heroes, Battle, Upgrades, Settings };
}
