#pragma once

#include "game/combat/shots/bullet_carrier.h"

class Monster;

// Patterns that grow shot by shot do so on this clock of the monster. The patterns themselves stand among its actions, in
// monster_actions.h; whatever has been fired goes on without it.
class ShotPattern : public FixedStepScheduler {
public:
    // Shots that hang in the air until Run.
    struct Formation {
        Vec3 middle;
        Quat rotation;
        std::vector<std::pair<Ref<BulletCarrier>, double>> shots = {};  // each with the time of its launch

        std::vector<Ref<BulletCarrier>> Waiting() const;  // whoever has hit something may be on another flight by now
    };
    std::vector<Formation> formations;

    static ShotPattern& Of(Monster& monster);

    void RecycleAll();  // formations that still wait
    void Stop();        // nothing more grows, nor waits
    void OnDisable() override { Stop(); }
};

// Once on its way, the bullet sends one more to each side. Those of a row do so one after the other.
void SpawnSideBurst(ProjectileBase& bullet, int index);
