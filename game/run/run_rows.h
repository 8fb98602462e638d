#pragma once

#include "game/data/tables/level_row.h"

// The tables that a run reads, whichever room the reader is in.

enum class RoomKind { Start, Fight, Special, Boss, Reward };

// A room: tables/rooms.json.
struct RoomConfig : ConfigRow {
    int chapter = 1;
    RoomKind kind = RoomKind::Fight;
    int prefabNumber = 1;
    int layout = 1;                            // counts from 1, into the next list and into the board's spawn points
    std::vector<std::vector<int>> bossGroups;  // the monsters of each layout; 0: nobody stands at that point

    bool HasFight() const { return kind != RoomKind::Start && kind != RoomKind::Special; }
};

// What makes a room harder: tables/modifiers.json. Its id is also the kind of the effect that monsters get.
struct ModifierRow : ConfigRow {
    int minLevel = 0;  // 0: never drawn
    int kind = 0;      // 1: given to each monster
    float value = 0;
};

// Attack and health of monsters by room number, for endless play: tables/level_stats.json, and beyond its end a formula.
struct LevelStats : ConfigRow {
    int attack = 0;
    std::int64_t health = 0;

    static LevelStats Get(int level);
};

// A run without all that the player has: tables/challenges.json. How strong the hero is at each step.
struct ChallengeRow : ConfigRow {
    std::vector<int> health, attack;
};
