#pragma once

#include "game/data/player/registry.h"

// An ability of a run: tables/abilities.json. Lists with one entry for each mode start with mode 0.
struct AbilityRow : ConfigRow {
    enum Kind { Anybody, RoomReward = 97, SpecialRoom = 99 };  // 1 to 5: of this hero
    int kind = Anybody;
    std::string group;                            // its family: whoever has one of it finds the others more often
    int intValue = 0;                             // whole numbers, and milliseconds
    float value = 0;                              // shares and seconds; in thousandths in the table
    std::string adds;                             // the one of ItemBonuses that grows by its number
    int worth = 0;                                // to the players of the benches, who take the highest
    float hpFactor = 15;                          // share of the full health that it costs; in hundredths in the table
    std::vector<int> needs;                       // ids; whoever has one of them can get it; none: everybody can
    std::vector<int> excludes;                    // ids that nobody has together with this one
    std::vector<int> maxCountByMode{1, 1, 1, 1};  // -1: as many as one likes
    std::vector<int> enabledByMode{1, 1, 1, 1};   // 0: not offered
    int lastChapter = 0;                          // that offers it; 0: all do
    std::vector<int> idleChapters;                // in which it has nothing to do; endless play goes through all
    int step = 0;                                 // 1 to 5, of one of hero 4's elements; the latest one counts

    bool ParseField(const FieldDescriptor& field) override;
};

// Can it be drawn? GameDataManager::RefreshUnlocks follows the levels.
struct AbilityRecord : RegistryRecord<AbilityRow> {
    bool unlocked = false;
    bool seen = false;  // the player has looked at it since
};

bool MarkAbilitiesSeen(int hero);  // all of his that are open; false when none of them was new
