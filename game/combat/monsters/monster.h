#pragma once

#include "game/combat/monsters/monster_row.h"
#include "game/combat/shots/projectile_base.h"
#include "game/combat/units/unit.h"

class Mover;
class MonsterStateTimer;

// A unit that fights the hero. Its row says how strong it is and what it can do, its prefab what it looks like. What it
// can do stands in monster_actions.h: timelines, clips and prefabs call these by name.
class Monster : public Unit {
public:
    const MonsterRow* row = nullptr;  // set by EntityList before the monster starts
    int baseId = 0;
    Ref<Mover> mover;
    Ref<MonsterStateTimer> aiState;

    // The skill that it is at. Ending a skill resets it.
    struct Skill {
        int current = -1;        // attack number or timeline id; -1: none
        int slot = 0;            // its place in the row's lists
        std::vector<int> combo;  // its next steps
        int repeatTarget = 0, repeatDone = 0;
        bool attacking = false;  // a clip runs that will strike
        bool isDashing = false;  // no push moves it, and a wall throws it back,
        bool noRecoil = false;   // unless this is set
    } skill;
    std::vector<double> lastUseTimes;  // by slot
    double lastActionTime = 0;

    // What its next shots are like. ResetSkillState clears it.
    struct ShotSettings {
        float lifetime = -1;  // below 0: the prefab's
        HomingSetting homing;
        SplitSetting split;
        HitEffect effect;                    // of every hit of this monster
        std::string finish, finishArgument;  // an action of the shot for its end
        bool finishOnExpire = false;
    } shot;
    int bounceCount = 0;
    struct Volley {
        int forwardShots = 1, forwardFanPairs = 0, sideShotPairs = 0, backShots = 0, backFanPairs = 0;
        int lines = 1;  // volleys, 0.3 s apart
    } volley;

    // From the prefab.
    std::vector<WiredEvent> attackEvents;  // by the number in the clip's event
    std::vector<WiredEvent> skillEvents;
    std::vector<int> eventWeights;  // of skillEvents
    bool holdFacing = false;        // never turns nor walks, and does not hurt who touches it
    bool aimFromMuzzle = false;

    int Class() const { return row ? row->monsterClass : 1; }
    bool IsBoss() const { return row && row->rank == 3; }
};
