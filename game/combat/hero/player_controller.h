#pragma once

#include "game/combat/hero/hero_experience.h"
#include "game/combat/hero/hero_stats.h"
#include "game/combat/monsters/monster.h"
#include "game/progress/equip_spec.h"

// The hero: the one unit that the player steers. What a hit or a status does to a hero alone stands in hero_health.cpp.
class PlayerController : public Unit {
public:
    int heroKind = 2;  // 1 to 5: the row in tables/heroes.json
    HeroStats stats{*this};
    HeroExperience experience{*this};

    Ref<Monster> currentTarget;
    bool moving = false;
    bool canSurviveLethal = true;  // once, until healed above half

    // Found in this run; the results panel lists and grants them.
    int gemsGained = 0;
    std::vector<int> itemPickups;
    std::vector<EquipSpec> equipmentPickups;
    bool pickupMagnet = false;  // on when the room is cleared: drops fly to the hero

    void Awake() override;
    void Start() override;

protected:
    void OnDodge() override;
    int SurviveLethal(int& applied) override;
    HitKind ReflectedKind() const override { return HitKind::HeroReflects; }
};

PlayerController& Hero();  // of the running game; throws when there is none
