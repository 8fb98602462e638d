#pragma once

#include "engine/scene/game_object.h"

// What flashes on a unit that is hit. Its name also completes the hit sound's.
enum class HitEffectKind { Base, Wood, Cloth, Shell, Metal, Blade };

// What is seen on a unit. Each has the pool's name "unit/" and its own.
enum class UnitEffectKind {
    None,
    Appear,
    Poison,
    Burn,
    Frost,
    Aura = 6,
    Death = 9,
    Stun,
    Pin,
    Confuse,
    Slow,
    Haste,
    ExtraLife,
    Rage,
    Invulnerable,
    Guard,
    Reflect,
    Disarm = 21,
    Strike,
    GuardBreak,
    ShieldBreak,
    BossDeath,
};

// Plays visual effects: pooled objects with particles. On a target, an effect becomes its child and is played again in
// place the next time. Without one it goes back to the pool when its particles are gone. Kinds may have no prefab: then
// the Ref is empty.
class EffectPlayer {
public:
    static Ref<GameObject> PlayByName(const std::string& name, Ref<GameObject> target = {});
    static Ref<GameObject> SpawnAndPlay(const std::string& name, Vec3 position, Quat rotation = {1, 0, 0, 0});

    static Ref<GameObject> PlayWithBase(HitEffectKind kind, Ref<GameObject> target);  // after the base effect
    static Ref<GameObject> PlayIfRegistered(UnitEffectKind kind, Ref<GameObject> target);
    static Ref<GameObject> PlayAtPosition(UnitEffectKind kind, Vec3 position);
    static Ref<GameObject> PlayById(int ability, Ref<GameObject> hero);  // one that is gained or at work

    // A ring on the floor that fills until something comes down there.
    static Ref<GameObject> WarnAt(Vec3 place, float seconds, float size = 1);
    static constexpr float warningRadius = 1.8f;  // with size 1
};
