#pragma once

#include "game/combat/shots/projectile_base.h"

// Goes through all of one kind, with its damage and its statuses for each, and ends at whatever else it meets. Its collider
// is a trigger.
class TagHitProjectile : public ProjectileBase {
public:
    std::string targetTag;

    void OnTriggerEnter(Collider& other) override;
};
