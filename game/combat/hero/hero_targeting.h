#pragma once

#include "game/combat/hero/hero_part.h"
#include "game/combat/units/unit.h"

// Whom the hero aims at. Each hero has his own way to choose.
class HeroTargeting : public HeroPart {
public:
    using HeroPart::HeroPart;

    Vec3 lastTargetPosition{0, 0, 0};  // where the target stood when it was chosen
    bool targetLast = false;           // hero 3 aims at the farthest in range
    Vec3 aimPoint{0, 0, 0};            // a free place in front of the target, for a special attack that leaps there

    void ChooseTarget();
    float DistanceTo(const Unit& target) const;
    std::vector<Ref<Unit>> InRange() const;  // of those who are seen, the nearest first
    void UpdateMark();                       // on the floor under the target
    void UpdateAimLine();                    // to the target, where the squire learns to leap

private:
    Ref<GameObject> mark;

    void AimSpecialAttack(Unit& target);
    bool IsInLeapRange(const Unit& target) const;
    Ref<Unit> Choose(const std::vector<Ref<Unit>>& monsters) const;
    bool HasFreeLine(const Unit& target) const;
    Vec3 WayTo(const Unit& target) const;
};
