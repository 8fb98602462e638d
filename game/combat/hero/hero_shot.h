#pragma once

#include "game/combat/shots/projectile_base.h"

// The hero's ordinary shot: it carries statuses, pushes, and may jump from monster to monster. Its prefab may have a
// child for each status, by its name, and one called None; one of them is seen.
class HeroShot : public ProjectileBase {
public:
    void Launch() override;
    void OnCollisionEnter(const Collision& collision) override;

protected:
    void HitObstacle(const Collision& collision) override;
    void Hit(Unit& monster, float push);  // times the hero's usual one

private:
    void ChainToNearest(const Unit& from);
};
