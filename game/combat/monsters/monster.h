#pragma once

#include "game/combat/monsters/monster_row.h"
#include "game/combat/monsters/monster_state_timer.h"
#include "game/combat/shots/projectile_base.h"
#include "game/combat/shots/volley.h"
#include "game/combat/units/unit.h"
#include "game/run/level_controller.h"

#include <optional>

class Line;
class Mover;
class PlayerController;

// A unit that fights the hero. Its row says how strong it is and what it can do, its prefab what it looks like. What it
// can do stands in monster_actions.h: timelines, clips and prefabs call these by name.
//
// MonsterStateTimer lets it idle, move and attack in turn. An attack is a skill that ChooseSkill draws from its row: one
// or more steps, each a timeline, or a clip whose event strikes.
class Monster : public Unit {
public:
    const MonsterRow* row = nullptr;
    Ref<Mover> mover;
    Ref<MonsterStateTimer> aiState;
    Ref<GameObject> auraEffect;        // hidden until something shows it; may be missing
    std::vector<Ref<Line>> beamLines;  // kept for the next beams; one that burns is active

    struct Skill {
        int current = -1;        // attack number or timeline id; -1: none
        int slot = 0;            // its place in the row's lists
        std::vector<int> combo;  // its next steps
        int repeatTarget = 0, repeatDone = 0;
        bool attacking = false;  // a clip runs that will strike
        bool isDashing = false;  // no push moves it, and whatever it runs into throws it back
        bool noRecoil = false;   // while it dashes, only the hero throws it back
    } skill;
    std::vector<double> lastUseTimes;  // by slot
    std::vector<int> pendingEvents;    // attack events that come before any other skill
    double lastActionTime = 0;
    double lastShotTime = 0;

    // What its next shots are like. ResetSkillState clears it.
    struct ShotSettings {
        float lifetime = -1;  // below 0: the prefab's
        HomingSetting homing;
        SplitSetting split;
        HitEffect effect;                    // of every hit of this monster
        std::string finish, finishArgument;  // an action of the shot for its end
    } shot;
    bool finishOnExpire = false;
    int bounceCount = 0;
    Volley volley;

    float forwardSpeed = 0;  // of MoveForward
    int edgeSide = 1;        // where its next teleport to the edge leads
    bool isShown = true;     // Hide takes it from the hero's sight
    Ref<GameObject> dashAura;
    std::vector<Ref<Line>> aimLines;  // of AimAndCast, which uses them again and again

    // From the prefab.
    std::vector<WiredEvent> attackEvents;  // by the number in the clip's event
    std::vector<WiredEvent> skillEvents;   // the ways in which it can move
    std::vector<int> eventWeights;         // how often it chooses each of these ways
    int skillEventIndex = -1;              // the last way that it chose
    bool holdFacing = false;               // never turns nor walks, and does not hurt who touches it
    bool aimFromMuzzle = false;

    // How it changes as it weakens.
    struct HpTrigger {
        float hpFraction = 0;  // at most so much of its health is left after a hit
        WiredEvent onTrigger = {};
        float cooldown = std::numeric_limits<float>::infinity();  // seconds until it comes again
        double lastTime = -std::numeric_limits<double>::infinity();
    };
    std::vector<HpTrigger> hpTriggers;
    // After ApplyEnrage: for each `hpStep` of its health that it has lost, it walks `speedStep` faster.
    struct Enrage {
        float hpStep = 1;
        float speedStep = 0;
    } enrage;

    void InitFromRow(const MonsterRow& newRow);
    void Start() override;
    MonsterClass Class() const { return row ? row->monsterClass : MonsterClass::Walker; }
    bool IsBoss() const override { return row && row->rank == Rank::Boss; }

    Ref<PlayerController> GetHero() const;
    bool HasLivingTarget() const;
    void FaceHero();
    void TurnToHero();                                         // unless it never turns, or there is none
    float Reach() const;                                       // from its middle to the hero's when they touch
    void AppearAfter(float seconds, const std::string& clip);  // is not there until then; the floor tells where
    void LandAsBoss();                                         // shakes the floor: on his arrival, and when he falls

    // What it does in the states of its timer.
    void BeginState(MonsterState state);
    void StopActions();
    void EndDash();
    void ChooseNextAction();
    void AttackStep();
    // Walkers choose from the whole board, flyers from what is near.
    Vec3 PickMovePoint(MonsterClass monsterClass) const;
    Vec3 PickMovePoint() const { return PickMovePoint(Class()); }
    void InvokeSkillEvent(int index);  // below 0: none

    // Attacks: monster_attack.cpp.
    int ChooseSkill() override;  // its first step; -1: none is ready
    void StartAttack(int number) override;
    void OnAttackEvent(int index);  // the moment at which a clip strikes
    void HopBack();                 // a cell away from the hero, if it stands beside him
    void EndAction() override;
    void ResetSkillState() { shot = {}; }
    using Unit::CreateDamage;
    DamageInfo CreateDamage(const DamageSettings& settings) override;
    void RecalcStats() override;
    void ApplySpeedFactors() override;
    void Knockback(Vec3 force) override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnCollisionStay(const Collision& collision) override;

    // One shot from the pool, already on its way; null when it is dead.
    struct Aim {
        Vec3 place;
        Quat rotation;
        std::optional<Vec3> target = {};  // of lobbed shots; none: the hero
        bool randomSpeed = false;
    };
    Ref<ProjectileBase> Shoot(const std::string& prefab, const Aim& aim);
    void FireVolley() override;

    // Hits and control: monster_hits.cpp.
    int TakeHit(DamageInfo damage) override;
    int HealthOfALife() const;  // what each of its extra lives begins with
    void StatusDamage(StatusId id, float fraction) override;
    void Stun(float seconds) override;
    void ControlKind3(float seconds) override;
    void ControlKind4(float seconds) override;
    void ComputeEffectAnchors() override;
    void SetSlowed(bool slowed);  // as by frost, until it is taken back

    // Death: monster_death.cpp.
    void Die() override;
    void SpawnOffspring(int id, int count);  // -1: more of its own kind

private:
    void TakeStrength();
    void TakeSize();
    void TakeMover();
    void TakeCurses();
    void CheckHpTriggers();
    bool IsReady(int slot) const;
    int TakeStep();
    void StartStep(int step);
    bool StartNextStep();
    void EndTurn();  // of attacking
    bool ClingsToHero() const;
    void ThrowBack(float cells);  // from the hero
    void BounceBack();            // off his armour
    void DropSkill();             // with all that it has begun
    void Recoil();
    void BounceOff(const Collision& collision);
    float ShotSpeed() const;
    void TuneShot(ProjectileBase& bullet) const;

    void PlayHitReaction();
    void NoteHit(const DamageInfo& damage);
    void ShowDamageBatch();
    void RollExecute(DamageInfo& damage);
    void ApplyControl(HitEffect control, UnitEffectKind visual);
    void StrikeLightning(const DamageInfo& hit);

    void RunKillItems();
    void RollDrop(DropKind kind, int count, float chance = 1, int value = 0);
    void DropLoot();
    void DropBossLoot(int coins);

    double startTime = std::numeric_limits<double>::infinity();  // nothing hurts it before, nor just after
    bool firstStrikeDone = false;
    double lastLightningTime = -1;        // that has jumped from it
    std::vector<DamageInfo> damageBatch;  // of the last two seconds, while developers want to know
};
