#pragma once

// The pages of the home screen, from left to right. Events::openPage leads the player there.
enum class HomePage { Shop, Heroes, Battle, Upgrades, Settings };
