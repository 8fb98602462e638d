#pragma once

#include "game/combat/shots/projectile_base.h"

// A shot that is thrown in an arc to its target point, or falls straight on as comets do, and explodes where it lands.
class LobbedBomb : public ProjectileBase {
public:
    // From the prefab.
    bool isLobbed = true;      // else it flies straight on, also from beyond the board
    bool aimAtTarget = true;   // turns to its target point
    bool explodes = true;      // else it hits like any other shot
    std::string blastPrefab;   // the damage zone that it leaves
    float arcHeight = 6;       // above the place where it starts
    float gravityCap = 300;    // units per second, in a second
    bool tumble = true;        // its body turns, and grows with its height
    float groundScale = 0.8f;  // of the body on the ground
    float topScale = 1.3f;     // of the body at `topHeight`
    float topHeight = 6;

    float arcHeightFactor = 1;  // of this flight

    struct ExtraBlast {
        std::string prefab;
        float damageFactor = 1;  // of the thrower's attack
        float duration = 0;      // seconds
        StatusId status = StatusId::None;
    };
    void AddExtraBlast(const ExtraBlast& blast) { extraBlasts.push_back(blast); }

    void Launch() override;
    void Split(const SplitSetting& how) override;
    void FixedUpdate() override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnDisable() override;

protected:
    bool StaysOnBoard() const override { return isLobbed && ProjectileBase::StaysOnBoard(); }

private:
    void Lob();
    void Tumble();
    void Explode();

    float climb = 0, gravity = 0;  // units per second, and that in a second
    float flightTime = 0;
    std::vector<ExtraBlast> extraBlasts;
};
