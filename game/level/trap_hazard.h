#pragma once

#include "engine/scene/component.h"

class Figure;

// What pricks, burns or runs over whoever touches it. It is as strong as the room's monsters, who know it and take no harm.
// Pits are a FallZone.
class TrapHazard : public Component {
public:
    enum class Kind {
        Static = 1,
        Spinning,  // a log that rolls
        Flipping,  // a train that turns round at the wall
    };

    Kind kind = Kind::Static;
    float hitInterval = 3;   // seconds, in which no trap hurts the hero again
    float moveDuration = 4;  // seconds to the mirrored place, and as many back
    float startDelay = 0;    // seconds behind the engine, of a waggon

    // Nobody is left to fight: needles stay in, wax cools, and what rolls stops at the wall.
    static void RestAll(const GameObject& board);

    void Start() override;
    void Update() override;
    void OnTriggerStay(Collider& other) override { OnHeroContact(other); }

private:
    void OnHeroContact(Collider& other);
    void StartPatrol();
    void OnPatrolEnd();

    Ref<Figure> figure;
};
