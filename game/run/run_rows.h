#pragma once

#include "game/data/tables/level_row.h"
#include "game/data/tables/random_util.h"

// The tables that a run reads, whichever room the reader is in.

struct WeightedId : WeightedEntry {
    int id = 0;
};

enum class RoomKind { Start, Fight, Special, Boss, Reward };

// A room: tables/rooms.json, which rooms.py writes.
struct RoomConfig : ConfigRow {
    int chapter = 1;
    RoomKind kind = RoomKind::Fight;
    std::vector<int> levelRange{0, 1000};         // the first and the last number under which it may come
    std::vector<std::vector<int>> endlessRanges;  // such ranges for endless play, where it may have several
    std::vector<int> flags{1, 1, 1, 1};           // 1: it comes in this GameMode
    int tier = 0;                                 // comes only at this difficulty of the first chapter; 0: always

    std::string map = "clearing";  // a prefab in prefabs/rooms
    bool mirrored = false;
    int layout = 1;                            // counts from 1: in `bossGroups`, and among the board's spawn points
    std::vector<std::vector<int>> bossGroups;  // the monsters of each layout; 0: nobody stands at that point
    float health = 1;                          // share of what its monsters have elsewhere; only in Adventure
    bool showFloorDecor = true;                // what tables/level_data.json adds to the map
    bool withholdsLeap = false;                // the squire only learns to walk here
    bool showsAimLine = false;                 // shows the squire from where he leaps

    std::vector<WeightedId> entries;  // what a stranger offers here: rows of tables/room_events.json

    // One that lacks what the draw asks for is never drawn.
    bool ParseField(const FieldDescriptor& field) override;
    bool HasFight() const { return kind != RoomKind::Start && kind != RoomKind::Special; }
    std::vector<int> RandomBossGroup() const { return RandomUtil::RandomElement(bossGroups); }
};

// What makes a room harder: tables/modifiers.json. Its id is also the kind of the effect that monsters get.
struct ModifierRow : ConfigRow {
    int minLevel = 0;  // 0: never drawn
    int kind = 0;      // 1: given to each monster
    float value = 0;
    std::vector<int> uselessAbilities, uselessSkills;  // ids; they bring nothing as long as it holds
};

// Attack and health of monsters by room number, for endless play: tables/level_stats.json, which monsters.py writes. Behind
// its last row, a formula gives them.
struct LevelStats : ConfigRow {
    int attack = 0;
    std::int64_t health = 0;

    static LevelStats Get(int level);
};

// A run without all that the player has: tables/challenges.json. How strong the hero is at each step.
struct ChallengeRow : ConfigRow {
    std::vector<int> health, attack;
};
