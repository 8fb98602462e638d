#pragma once

#include "game/combat/hero/hero_attacks.h"
#include "game/combat/hero/hero_channels.h"
#include "game/combat/hero/hero_charge.h"
#include "game/combat/hero/hero_elements.h"
#include "game/combat/hero/hero_experience.h"
#include "game/combat/hero/hero_footing.h"
#include "game/combat/hero/hero_hexes.h"
#include "game/combat/hero/hero_leap.h"
#include "game/combat/hero/hero_orbs.h"
#include "game/combat/hero/hero_retreat.h"
#include "game/combat/hero/hero_shooting.h"
#include "game/combat/hero/hero_stats.h"
#include "game/combat/hero/hero_strikes.h"
#include "game/combat/hero/hero_targeting.h"
#include "game/progress/gear/equip_spec.h"

#include <glm/vec2.hpp>

class AudioSource;
class HeroDriver;

// The hero: the one unit that the player steers. He walks while the joystick is held, and attacks his target while it is
// not. Each part has one subject; what a hit or a status does to a hero alone stands in hero_health.cpp.
class PlayerController : public Unit {
public:
    // From the prefab.
    int heroKind = HeroId::Lamplighter;    // the row in tables/heroes.json
    std::vector<WiredEvent> attackEvents;  // by the number in the clip's event
    WiredEvent specialAttackEvent;         // leaps to the aim point; most heroes have none

    HeroStats stats{*this};
    HeroExperience experience{*this};
    HeroTargeting targeting{*this};
    HeroFooting footing{*this};
    HeroAttacks attacks{*this};
    HeroShooting shooting{*this};
    HeroCharge charge{*this};
    HeroElements elements{*this};
    HeroOrbs orbs{*this};
    HeroRetreat retreat{*this};
    HeroStrikes strikes{*this};
    HeroChannels channels{*this};
    HeroLeap leap{*this};
    HeroHexes hexes{*this};

    Ref<HeroDriver> driver;
    Ref<Unit> currentTarget;  // perhaps dead or dug in by now: see HasTarget
    bool moving = false;
    bool canAttack = true;         // free to start an attack
    bool canSurviveLethal = true;  // once, until healed above half

    // Found in this run; the results panel lists and grants them.
    int gemsGained = 0;
    std::vector<int> itemPickups;
    std::vector<EquipSpec> equipmentPickups;
    bool pickupMagnet = false;  // on when the room is cleared: drops fly to the hero

    void Awake() override;
    void Start() override;
    bool HasTarget() const { return currentTarget && !currentTarget->dead && currentTarget->gameObject.IsActive(); }

    // The driver calls one of these each fixed step.
    void MoveStep(glm::vec2 direction);
    void StopMoving();
    void TryAttack();
    bool Slide(Vec3 way) override;

    // Attacks; their clips call the first three.
    void OnAttackEvent(int index);
    void InvokeAttackEvent(int index) { attackEvents.at(index).Send(); }  // a further blow of the same attack
    void EndAction() override;
    int ChooseSkill() override { return attacks.ChooseSkill(); }
    void StartAttack(int index) override;
    DamageInfo CreateDamage(const DamageSettings& settings) override;
    using Unit::CreateDamage;

    // Health: hero_health.cpp.
    int TakeHit(DamageInfo damage) override;
    void Heal(int amount, Healing how = Healing::Usual) override;
    int HealingOf(int amount) const;  // what becomes of it, with all that changes healing
    void Die() override;
    void AfterDeath();  // his last clip calls it
    void Revive() override;
    bool RollDodge() override;
    bool RollLethal() override;
    void Stun(float seconds) override;
    void ControlKind3(float seconds) override;
    void ControlKind4(float seconds) override;
    void Strike(const HitEffect& effect) override { elements.Strike(effect); }

    float ShieldPower() const override { return 1 + stats.stat33; }
    float ShieldTime() const override { return 1 + stats.stat32; }

    void RecalcStats() override { stats.RecomputeAttack(); }
    void RecalcCritChance() override;
    void RecalcReflect() override;
    void RefreshHp() override;
    void ApplySpeedFactors() override;

protected:
    void UpdateStatuses() override;
    void OnBodyCollision(const Collision& collision) override;
    void OnDodge() override;
    int SurviveLethal(int& applied) override;

private:
    void StartMoving();
    void AttackTarget();
    int Reduce(const DamageInfo& damage) const;  // what is left of its amount
    void UseSpareLife();
    void HoldStill(EffectKind kind, UnitEffectKind visual, float seconds);
    void StumbleCheck();

    Ref<AudioSource> loopSound;  // of his steps
    Ref<Timeline> stumbling;
    double nextSecond = 0;
    double lastStrikeTime = -1e9;
};

PlayerController& Hero();  // of the running game; throws when there is none
