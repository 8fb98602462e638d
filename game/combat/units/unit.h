#pragma once

#include "engine/scene/wired_event.h"
#include "game/combat/units/actor_base.h"
#include "game/combat/units/damage_info.h"
#include "game/core/value_bar.h"
#include "game/data/tables/resettable_value.h"

#include <map>

class Collider;
class Rigidbody;
class Timeline;
namespace GameUtil {
struct Fan;
}

// What the hero and every monster have in common: health behind a shield, numbers for the fight, statuses, and the
// ways in which others reach them. Hits come in through TakeHit and TakeStatusHit, effects through ApplyEffect.
class Unit : public ActorBase {
public:
    // From the prefab.
    std::string bulletPrefab;          // the pool's name of its shots
    bool usesTimelines = false;        // its skills are timelines; else clips whose events strike
    bool freesCellsOnContact = false;  // breaks obstacles by walking into them
    WiredEvent onHurt;                 // at the end of every hit

    // Life.
    int hp = 0;
    int maxHp = 100;
    int extraLives = 0;
    bool dead = false;
    bool fuseBurns = false;  // dead, but its body acts until it blows up
    Ref<ValueBar> hpBar;     // holds the shield
    float hitCooldown = 0;   // seconds between hits that count
    bool targetable = true;  // false while a control effect keeps a monster from choosing what it does
    int blockCharges = 0;    // hits that it can still block
    int charges116 = 0;      // shots to come that will be critical

    // The fight.
    ResettableValue<int> attack;
    ResettableValue<float> attackRange;
    ResettableValue<float> critChance;  // shares
    ResettableValue<float> reflect;     // of the damage that it takes
    float critDamage = 2;               // factor
    float dodgeChance = 0;
    float damageReduction = 0;
    float lifesteal = 0;  // share of its damage that heals it
    float actionInterval = 5;
    float bulletSpeed = 20;
    std::map<StatusId, float> statusFactors;  // of what statuses hurt it; 1 where there is none

    // What buffs add for a while.
    struct Modifiers {
        std::vector<float> attackRate, critChance, critDamage, reflect;
        std::vector<int> flatAttack;
    } modifiers;

    // Movement.
    float moveSpeed = 0;
    float turnSpeed = 180;
    // Both follow from the statuses in every frame.
    float moveSpeedFactor = 1;
    float animSpeedFactor = 1;
    struct {
        float move = 0.5f, animation = 0;  // shares that frost takes away: of walking, and of all it does
    } frostSlow;
    bool pushImmune = false;

    // Its parts.
    Ref<GameObject> body;
    Ref<GameObject> firePoint;
    Ref<Rigidbody> rigidbody;
    Ref<Collider> hitCollider;
    struct EffectAnchors {
        Vec3 top{0, 0, 0}, center{0, 0, 0};  // seen from the unit
        float size = 1;
    } anchors;

    std::map<std::string, Ref<Timeline>> tweens;  // running movements, by name
    void EndMovement(const std::string& name);

    // A place that draws the unit towards itself.
    struct Attractor {
        Ref<Unit> owner;
        Ref<GameObject> object;
        float score = 0, weight = 0;
        float Score(float moveSpeed) const { return std::max(score, weight * moveSpeed); }
    } attractor;
    void ConsiderTarget(const Attractor& candidate);  // unless another one draws it more
    void ForgetTarget(const GameObject& object);

    // When an effect or a zone last hurt it; nothing: never.
    std::map<StatusId, double> statusHitTimes, zoneHitTimes;

    virtual void InitUnit(const std::string& barPrefab);  // a fresh unit with full health
    virtual bool IsBoss() const { return false; }
    virtual void ComputeEffectAnchors();
    virtual void Die();
    virtual void Revive() {}

    // Hits: unit_hits.cpp.
    struct DamageSettings {
        int amount = 0;       // 0: the unit's attack
        bool isShot = false;  // the hero's: it may miss, and it counts
        StatusId statusId = StatusId::None;
        DisplayMode displayMode = DisplayMode::Usual;
    };
    virtual DamageInfo CreateDamage(const DamageSettings& settings);
    DamageInfo CreateDamage() { return CreateDamage({}); }
    virtual int TakeHit(DamageInfo damage);  // what it has taken away
    void TakeStatusHit(DamageInfo damage);   // with the status that it carries
    void ApplyStatusHits(const std::vector<StatusId>& ids);
    virtual void StatusDamage(StatusId id, float fraction);          // of a usual hit; lightning jumps
    static HitEffect LastingEffect(EffectKind kind, float seconds);  // burning and poison as strong as usual
    enum class Healing { Unseen, Quiet, Usual };  // quiet: a number tells how much, if there was anything to heal
    virtual void Heal(int amount, Healing how = Healing::Usual);
    void SetHp(int value);
    float HealthShare() const { return static_cast<float>(hp) / maxHp; }
    int Shield() const { return hpBar->extra; }

    virtual bool RollDodge();
    virtual bool RollLethal() { return false; }
    float RollCritMultiplier();

    // Effects and statuses: unit_effects.cpp. There is never more than one status of a kind.
    std::vector<HitEffect> statuses;
    bool HasStatus(EffectKind kind) const;
    void ApplyEffect(HitEffect effect);
    void AddStatus(HitEffect effect, UnitEffectKind visual = UnitEffectKind::None,
                   const std::function<void()>& onAdded = {});
    void RemoveStatus(EffectKind kind);
    void PlaceEffectAtAnchor(GameObject& effect, Anchor anchor, float baseSize);
    virtual void Stun(float seconds);
    virtual void ControlKind3(float) {}       // confused
    virtual void ControlKind4(float) {}       // pinned
    virtual void Strike(const HitEffect&) {}  // others, with a comet, a fan or a ring

    // Of its shields, as factors.
    virtual float ShieldPower() const { return 1; }
    virtual float ShieldTime() const { return 1; }

    // What depends on the numbers above is worked out anew.
    virtual void RecalcStats() {}
    virtual void RecalcCritChance();
    virtual void RecalcReflect();
    virtual void RefreshHp();
    virtual void ApplySpeedFactors() {}

    // Over its head, while the hero aims at it.
    void ShowTargetMark(bool shown);
    void FlashTargetMark();  // it fades away
    bool IsTargetMarkShown() const;

    // Acting.
    virtual int ChooseSkill() { return 0; }
    virtual void StartAttack(int) {}
    virtual void FireVolley() {}
    void SetMoving(bool moving);
    void SetMoveIndicator(bool shown);
    void SetAnimSpeed(float speed) override;
    static constexpr float pushTime = 0.3f;  // seconds
    virtual void Knockback(Vec3 force);
    virtual bool Slide(Vec3 way);  // moved by others, or by its own attack; false: it can't go there
    static std::vector<Ref<Unit>> FindOnRays(const GameUtil::Fan& fan);

    void SetBlockCharges(int charges);
    void SetCharges116(int charges);

    void Update() override { UpdateStatuses(); }
    void FixedUpdate() override { DecayShield(); }
    void OnCollisionEnter(const Collision& collision) override { OnBodyCollision(collision); }

protected:
    virtual void UpdateStatuses();  // once a frame
    virtual void OnBodyCollision(const Collision& collision);

    // Where the hero and monsters differ within a hit.
    virtual void OnDodge() {}
    virtual int SurviveLethal(int&) { return 0; }  // the health that it keeps

private:
    struct Blow;
    bool StartHitCooldown();  // false: it still runs
    DamageInfo ModifyIncoming(DamageInfo damage) const;
    Blow Weigh(const DamageInfo& damage) const;
    int Suffer(const DamageInfo& damage);
    void Answer(const DamageInfo& damage, int applied);
    void DecayShield();
    float shieldSteps = 0;  // at 1, the shield loses a little
    void CheckGroundZone();
    void TickStatuses();
    void UpdateSpeedFactors();
    template <class List>
    void AddBuff(HitEffect effect, UnitEffectKind visual, List Modifiers::*list, void (Unit::*recalc)());
    void AddShield(const HitEffect& effect, EffectKind companion);  // a status that ends with the shield
    void PullTo(const HitEffect& effect);
    bool ApplyModifier(const HitEffect& effect);

    double lastHitTime = -1e9;
    float groundZoneTime = 0;
};
