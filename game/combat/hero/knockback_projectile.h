#pragma once

#include "game/combat/hero/hero_shot.h"

// Goes through all whom it meets. One kind throws them far back and loses strength with each; the other passes over
// obstacles, too, and bolts tie it to the bomb that it flies with.
class KnockbackProjectile : public HeroShot {
public:
    enum class Mode { Throws = 1, Linked };
    Mode mode = Mode::Throws;  // from the prefab

    void LinkTo(GameObject& target);
    void Launch() override;
    void OnCollisionEnter(const Collision& collision) override;

private:
    std::vector<Ref<Unit>> struck;  // some fly so far that it meets them again
};
