#pragma once

#include "game/combat/hero/hero_part.h"
#include "game/combat/shots/lobbed_bomb.h"
#include "game/run/names.h"

#include <optional>

// The hero's volleys. How many shots fly where comes from the run's abilities.
class HeroShooting : public HeroPart {
public:
    using HeroPart::HeroPart;

    // What abilities give to every shot.
    std::vector<StatusId> statusIds;
    float penetration = 0;
    int layer = Layers::heroShot;                     // of all but bombs, which fly over everything
    std::vector<LobbedBomb::ExtraBlast> extraBlasts;  // of bombs

    bool nextShotSpecial = false;
    std::vector<std::function<void()>> volleyCallbacks;

    void Shoot();                                                    // the attack clip's event
    void FireVolley(GameObject& shooter, const DamageInfo& damage);  // the hero, or whoever repeats his shots
    void SummonShadow();                                             // who does so once, a moment later

    struct Shot {
        DamageInfo damage;
        Vec3 position;
        Quat rotation;
        std::optional<Vec3> aim = {};     // none: at the target
        std::optional<float> speed = {};  // none: the hero's
        bool forceVariant = false;        // of the prefab, if the hero has any
    };
    Ref<ProjectileBase> FireProjectile(Shot shot);

private:
    std::string ChoosePrefab(Shot& shot);
    void ArmBomb(LobbedBomb& bomb, Vec3 position);
    void FireFollowUp(LobbedBomb& bomb, Vec3 position);
};
