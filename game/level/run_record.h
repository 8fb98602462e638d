#pragma once

#include "game/combat/hero/hero_experience.h"
#include "game/data/player/game_progress.h"
#include "game/progress/equip_spec.h"
#include "game/run/run_state.h"
#include "game/save/serializable.h"

// All that a run is made of. It is saved as one value, so everything in it is of the same moment.
struct RunRecord {
    int heroKind = 0;
    int challengeId = 1, challengeStep = 0;
    RunState state;  // of the last room that was cleared: who has not won a fight begins it again

    // These are always of now.
    HeroGains gains;
    int hp = 0;
    bool isDead = false;
    bool canSurviveLethal = true;
    int revivesLeft = 0;
    int gems = 0;
    std::vector<int> items;
    std::vector<EquipSpec> equipment;
    std::vector<int> abilities;  // in the order of their gain
    SerializableMap<OrderedMap<int, OwnedItem>> abilityCounts;
    SerializableMap<OrderedMap<int, int>> skills, skillLevels;

    static std::optional<RunRecord> Saved();  // none when no run can be continued
};
