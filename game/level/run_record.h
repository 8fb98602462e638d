#pragma once

#include "game/combat/hero/hero_experience.h"
#include "game/data/player/game_progress.h"
#include "game/progress/gear/equip_spec.h"
#include "game/run/run_state.h"
#include "game/save/serializable.h"

// All that a run is made of. It is saved as one value, so everything in it is of the same moment.
struct RunRecord {
    int heroKind = 0;
    int challengeId = 1, challengeStep = 0;
    RunState state;  // of the last room that was cleared: a fight that isn't won begins again

    // These are always of now.
    HeroGains gains;
    int hp = 0;
    bool canSurviveLethal = true;
    int revivesLeft = 0;
    std::vector<int> abilities;  // in the order of their gain
    SerializableMap<OrderedMap<int, OwnedItem>> abilityCounts;
    SerializableMap<OrderedMap<int, int>> skills, skillLevels;

    // Found so far, with what still flies to the hero.
    int gems = 0;
    std::vector<int> items;  // EquipSlot
    std::vector<EquipSpec> equipment;
    int hearts = 0;  // health that they hold

    enum Ending { None, Lost, Won };
    Ending ending = None;  // the hero lies on the floor, or has done it; with revivesLeft he may still get up
    int paidSteps = 0;     // of the payment after that

    static RunRecord Now();
    static std::optional<RunRecord> Saved();  // none when no run can be continued
    bool IsValid() const;                     // the tables know its hero and chapter
    bool IsOver() const;
    // False: the game was closed before the first room. While he fights there, only `forcedNextRoom` is set.
    bool HasBegun() const { return state.level >= 0 || state.forcedNextRoom != 0 || ending != None; }
};
