#pragma once

#include "game/combat/units/unit.h"

class SphereCollider;

// A puddle, cloud, trap or explosion: while its collider is on, it does something to the units of one side that enter
// it or stay. It comes from the object pool and returns when its particles are gone. Whoever leaves it may change it at
// once: it starts in its first update.
class DamageZone : public Component {
public:
    enum class Mode { Hurts, Slows, Attracts };
    enum class SoundKind { Blast = 1, Puddle, None };

    DamageInfo damage;
    Mode mode = Mode::Hurts;
    StatusId statusId = StatusId::None;
    std::string targetTag;     // whom it affects: SetDamageInfo chooses
    float hitInterval = 10;    // seconds between two hits of one unit
    float poisonInterval = 3;  // seconds between two doses for one unit
    float activeDuration = 1;  // seconds
    float pushStrength = 0;    // away from its middle; units per second
    float targetPriority = 0;  // of one that attracts
    float tauntPriority = 0;   // of frost, times the unit's speed
    SoundKind soundKind = SoundKind::Blast;
    int entryEvent = -1;  // of every AggroTrail, when somebody enters; below 0: none

    // What it gives to whoever stays in it, each on its own clock.
    struct ZoneEffectEntry {
        EffectKind kind = EffectKind::None;
        float value = 0, duration = 0;
        float interval = 1;
        double lastTime = 0;
    };
    std::vector<ZoneEffectEntry> effects;

    // Null when the pool has none of that name.
    static Ref<DamageZone> Leave(const std::string& prefab, const DamageInfo& damage, Vec3 place,
                                 Quat rotation = {1, 0, 0, 0});
    void SetDamageInfo(const DamageInfo& info);  // the hero's and nobody's damage hurts monsters, a monster's the hero

    void Awake() override;
    void OnEnable() override;
    void Update() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDisable() override;

private:
    void Begin();
    void HurtAgain(Unit& unit);
    void Attract(Unit& unit);
    void Ignite();

    Ref<SphereCollider> area;
    double startTime = -1;  // below 0: not yet
};
