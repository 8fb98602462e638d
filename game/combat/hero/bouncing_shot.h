#pragma once

#include "game/combat/shots/projectile_base.h"

// Flies about until its time is over, off whatever it meets. Units don't stop it: each that it touches loses a little of
// what the hero's attacks do.
class BouncingShot : public ProjectileBase {
public:
    void OnCollisionEnter(const Collision& collision) override;
};
