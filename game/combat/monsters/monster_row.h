#pragma once

#include "game/core/effects/effect_player.h"
#include "game/data/tables/data_table.h"

enum class Rank { Common = 1, Tough, Boss, Elite };

enum class MonsterClass { Walker = 1, Flyer };
enum class HitReaction { Shaken = 1, Squashed };

// A kind of monster at one of 17 steps of strength: tables/monsters.json, whose script tells the ids. The lists of skills
// go together: entry i of each is about skill i.
struct MonsterRow : ConfigRow {
    int modelId = 0;  // its prefab's number
    int baseId = 0;   // the row with its values in a fight; 0: this one
    int groupId = 0;  // of a boss, the same at each step: no group comes twice in a chapter
    float size = 1;   // of all of it

    Rank rank = Rank::Common;
    MonsterClass monsterClass = MonsterClass::Walker;
    int showBossBar = 0;
    HitEffectKind hitFxId = HitEffectKind::Wood;  // what it looks and sounds like when it is hit
    HitReaction hitReaction = HitReaction::Squashed;

    int hp = 1;
    int attack = 1;
    float hpPerLevel = 1, attackPerLevel = 1;  // in endless play, times the level's
    float moveSpeed = 2;
    float actionIntervalMs = 1000;
    std::vector<float> aiParameters;  // seconds of idling, moving and attacking; chances to attack after moving and to
                                      // move after idling
    std::vector<int> deathSpawn;      // [1, monster, count]: what it splits into; [2, ...]: whom it can call
    static constexpr int mostCalled = 20;
    std::vector<int> summonTiers;  // its own, and the highest that it may summon

    std::vector<int> skillWeights;    // 0: never
    std::vector<int> skillCodes;      // the steps of the skill as digits: numbers of attacks or of timelines
    std::vector<int> timelineIds;     // by digit
    std::vector<int> rangeTimelines;  // 0, or the timeline whose distances decide whether the skill makes sense
    std::vector<float> cooldowns;     // seconds
    std::vector<float> attackFactors;
    std::vector<float> attackSpeeds;  // by attack: seconds until it hits; 0: as its clip has it
    float beamFactor = 0;             // attack factor of beams and of its self-destruction

    bool ParseField(const FieldDescriptor& field) override;
};
