#pragma once

#include "game/combat/units/unit.h"

// A puddle, cloud, trap or explosion: while its collider is on, it does something to the units of one side that enter
// it or stay. Whoever spawns it fills it at once; it starts in its first update.
class DamageZone : public Component {
public:
    enum class Mode { Hurts, Slows, Attracts };

    DamageInfo damage;
    Mode mode = Mode::Hurts;
    StatusId statusId = StatusId::None;
    std::string targetTag;   // whom it affects: SetDamageInfo chooses
    float hitInterval = 10;  // seconds between two hits of one unit
    float activeDuration = 1;
    int soundKind = 1;  // 1 or 2; any other is silent

    // The hero's and nobody's damage hurts monsters, a monster's the hero. May be followed by changes.
    void SetDamageInfo(const DamageInfo& info);
};
