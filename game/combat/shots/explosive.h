#pragma once

#include "engine/scene/component.h"
#include "game/combat/units/damage_info.h"

struct SummonCometInfo {
    float angle = 75;      // from which it comes: 0 is the right, 90 straight above
    std::string cometObj;  // the pool's name of the comet
};

// Something that a monster drops onto the board. Its mark lies there for a while, then it strikes: with a damage zone, or
// with a comet that comes down on it.
class Explosive : public Component {
public:
    enum class Mode { Zone, Comet, Nothing };

    // From the prefab.
    float delay = 1.5f;      // seconds until it strikes
    std::string zonePrefab;  // the pool's name of the zone
    SummonCometInfo comet;
    Mode mode = Mode::Zone;
    bool flag = true;  // the zone is heard; one of many is enough

    double spawnTime = 0;
    DamageInfo damage;

    // Null when the pool has none of that name.
    static Ref<Explosive> Drop(const std::string& prefab, const DamageInfo& damage, Vec3 place);

    void OnEnable() override;
    void Update() override;
    void Detonate();

private:
    void SpawnZone() const;
    void SpawnComet() const;
};
