#pragma once

#include "engine/scene/game_object.h"
#include "game/data/tables/data_table.h"

class Unit;

// What a hit, an ability or a zone can do to a unit besides hurting it. Numbers from 101 on are also those of the room
// modifiers that give them. A kind that nobody has an answer to does nothing.
enum class EffectKind {
    None,
    Stun = 2,
    Confuse,  // monsters wander, the hero walks the wrong way
    Pin,
    Slow,
    Pull,    // towards `point`
    Comet,   // falls onto `point`
    Fan,     // of beams
    Ring,    // of the shots that `prefab` names
    Shield,  // `value` is its share of the full health
    Thorns,  // frost for whoever hits the unit
    Haste,   // `value` becomes the factor of the speed
    Frost,
    Rage,  // more attack
    CritChance,
    Invulnerable,
    Guard,  // takes one hit
    Reflect,
    Mark,
    Burn,  // the damage of StatusId::Burn, again and again
    Poison,
    Held,  // stands beside a control effect and ends it
    Attack = 23,
    CritDamage,
    Disarm,  // cannot attack
    ReflectingShield,
    Focus,
    MoreHealth = 101,
    MoreAttack,
    StunProof,
    DeathProof,  // no hit can take it all at once
    SafeStart,
    BurnFactor = 108,
    FrostFactor,
    LightningFactor,
    PoisonFactor,
    ExtraLife = 115,
};

// The four statuses that attacks can carry.
enum class StatusId { None, Poison = 1006, Burn, Frost, Lightning };

constexpr float forEver = std::numeric_limits<float>::infinity();  // as a duration

struct HitEffect {
    EffectKind kind = EffectKind::None;
    float value = 0;     // strength, share or count, as the kind has it
    float duration = 0;  // seconds; those left while it stands in a unit's list
    int level = 0;       // of an effect that grows with upgrades

    Vec3 point{0, 0, 0};
    std::string prefab = {};
    std::function<void()> onBroken = {};  // a shield's end

    Ref<Unit> caster = {};    // whose damage the effect deals
    bool casterFlag = false;  // that damage follows the rules of shots

    float tickInterval = 0;  // 0: it has no ticks
    float tickTimer = 0;     // seconds to the next one
    std::function<void(float value)> onTick = {};
    std::function<void()> onEnd = {};
    Ref<GameObject> effectObject = {};  // seen on the unit meanwhile
};

// Where an effect is seen on its unit.
enum class Anchor { Feet, Top, Center };

// Every kind has a row: tables/effects.json.
struct EffectRow : ConfigRow {
    std::vector<EffectKind> blockingStatuses;  // whoever has one of these is immune
    Anchor anchorKind = Anchor::Feet;
    float baseSize = 1;  // of a unit that it fits unscaled

    static const EffectRow& Of(EffectKind kind) { return DataTable<EffectRow>::Need(static_cast<int>(kind)); }
};
