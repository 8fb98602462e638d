#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/combat/monsters/mover.h"
#include "game/combat/monsters/shot_pattern.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/combat/units/skill_timeline.h"
#include "game/core/effects/effects.h"
#include "game/core/geometry.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/random_util.h"
#include "game/run/board_builder.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"

#include <fmt/format.h>
#include <glm/geometric.hpp>

#include <algorithm>
#include <numeric>

// What a monster does next, and how it goes about it.

constexpr int nearCells = 4;  // how far flyers go at a time

// Moving.

void Monster::BeginState(MonsterState state) {
    StopActions();
    skill.attacking = false;
    switch (state) {
        case MonsterState::Idle: return SetMoving(false);
        case MonsterState::Moving: return ChooseNextAction();
        case MonsterState::Attacking: return AttackStep();
    }
}

void Monster::StopActions() {
    if (tweens["dash"]) {
        EndMovement("dash");
        EndDash();
    }
    EndMovement("action");
    if (mover) mover->Stop();
}

void Monster::EndDash() {
    skill.isDashing = skill.noRecoil = false;
    GameUtil::StopEffect(std::exchange(dashAura, {}));
}

void Monster::ChooseNextAction() {
    if (skill.isDashing || skill.attacking) return;
    const int way = RandomUtil::WeightedIndex(eventWeights);
    if (way < 0) return;
    if (!skillEvents.at(way).Calls("PlayClip")) SetMoving(true);
    skillEventIndex = way;
    InvokeSkillEvent(way);
}

void Monster::InvokeSkillEvent(int index) {
    if (index >= 0) skillEvents.at(index).Send();
}

Vec3 Monster::PickMovePoint(MonsterClass monsterClass) const {
    const BoardBuilder& board = BoardBuilder::get_Instance();
    const auto cell = board.CellAt(transform.Position());
    if (!cell) return Vec3(0);
    const auto cells = board.CellsInRange(*cell, monsterClass == MonsterClass::Flyer ? nearCells : board.rows);
    return cells.empty() ? Vec3(0) : BoardBuilder::CellToWorld(Service<Random>().Pick(cells));
}

// Choosing a skill.

bool Monster::IsReady(int slot) const {
    if (GameTime() - lastUseTimes.at(slot) <= row->cooldowns.at(slot)) return false;
    if (!usesTimelines || row->rangeTimelines.empty() || row->rangeTimelines.at(slot) == 0) return true;
    const SkillTimeline* range = SkillTimelineLibrary::Find(row->rangeTimelines[slot]);
    const float distance = glm::distance(transform.Position(), GetHero()->transform.Position());
    return range && range->minRange <= distance && distance <= range->maxRange;
}

int Monster::ChooseSkill() {
    if (!pendingEvents.empty()) {
        const int next = pendingEvents.front();
        if (!usesTimelines) return next + 1;  // which takes itself from the list when it strikes
        pendingEvents.erase(pendingEvents.begin());
        return next;
    }
    std::vector<int> weights = row->skillWeights;
    for (std::size_t i = 0; i < weights.size(); ++i)
        if (weights[i] > 0 && !IsReady(i)) weights[i] = 0;
    const int slot = RandomUtil::WeightedIndex(weights);
    if (slot < 0) return -1;
    if (usesTimelines) skill.slot = slot;
    for (const char digit : std::to_string(row->skillCodes.at(slot)))
        skill.combo.push_back(usesTimelines ? row->timelineIds.at(digit - '1') : digit - '0');
    return TakeStep();
}

int Monster::TakeStep() {
    const int step = skill.combo.front();
    skill.combo.erase(skill.combo.begin());
    return step;
}

// The attack itself.

void Monster::AttackStep() {
    if (!animator || skill.attacking) return;
    const bool canAttack = HasLivingTarget() && !HasStatus(EffectKind::Disarm);
    skill.current = canAttack ? ChooseSkill() : -1;
    if (skill.current < 0) return schedule.Add([this] { EndTurn(); }, 0);
    SetMoving(false);
    skill.attacking = !usesTimelines;
    StartStep(skill.current);
}

void Monster::StartStep(int step) {
    if (usesTimelines) return PlayTimeline(skill.current = step);
    TurnToHero();
    StartAttack(step);
}

void Monster::TurnToHero() {
    if (holdFacing || !HasLivingTarget()) return;
    const Vec3 from = aimFromMuzzle ? firePoint->transform.Position() : transform.Position();
    transform.SetRotation(GameUtil::LookRotation(GameUtil::WithY(GetHero()->transform.Position() - from, 0)));
}

// The clip's speed makes it hit when the row says.
void Monster::StartAttack(int number) {
    const std::string name = fmt::format(States::attack, number);
    const Clip* clip = animator->FindClip(name);
    if (!clip || clip->length <= 0) return;
    const float usual = clip->TimeOf(strikeCall);
    if (usual > 0) {
        const std::size_t place = number - 1;
        float wanted = place < row->attackSpeeds.size() ? row->attackSpeeds[place] : 0;
        if (wanted <= 0) wanted = usual;
        if (LevelController::get_Instance().mode == GameMode::Adventure) wanted += 0.3f;
        if (HasLivingTarget() && GetHero()->heroKind == HeroId::Squire) wanted += 0.15f;
        SetAttackSpeed(usual / wanted);
    }
    animator->SetTrigger(name);
    if (skill.repeatTarget > 0) ++skill.repeatDone;
}

void Monster::OnAttackEvent(int index) {
    if (index < 0 || index >= static_cast<int>(attackEvents.size())) return;
    const int slot = usesTimelines ? skill.slot : std::max(skill.current - 1, 0);
    SetAttackSpeed(1);
    lastUseTimes.at(slot) = GameTime();
    attack.current = RoundToInt(row->attackFactors.at(slot) * attack.baseValue);
    attackEvents[index].Send();
    if (!pendingEvents.empty() && pendingEvents.front() == index) pendingEvents.erase(pendingEvents.begin());
}

// A repeat, or the next step of the skill.
bool Monster::StartNextStep() {
    if (!usesTimelines && skill.repeatDone < skill.repeatTarget) {
        StartStep(skill.current);
        return true;
    }
    ResetSkillState();
    if (skill.combo.empty()) return false;
    StartStep(TakeStep());
    return true;
}

void Monster::EndAction() {
    if (dead) return;
    EndDash();
    if (usesTimelines) {
        ActorBase::EndAction();
        skill.attacking = false;
    }
    if (StartNextStep()) return;
    if (usesTimelines) lastUseTimes.at(skill.slot) = GameTime();
    skill = {};
    if (aiState->state == MonsterState::Attacking) EndTurn();
}

bool Monster::ClingsToHero() const {
    if (!HasLivingTarget() || pushImmune) return false;
    return glm::distance(GetHero()->transform.Position(), transform.Position()) < Reach() + 0.3f;
}

// A touch hurts only when it begins, so whoever stands beside the hero hops back a cell and comes again.
void Monster::EndTurn() {
    if (moveSpeed <= 0 || !ClingsToHero()) return aiState->AdvanceState();
    aiState->EnterState(MonsterState::Idle, pushTime);
    HopBack();
}

void Monster::HopBack() {
    if (!ClingsToHero()) return;
    PlayClip(States::hop, pushTime);
    ThrowBack(1);
}

void Monster::ThrowBack(float cells) {
    const Vec3 away = GameUtil::WithY(transform.Position() - GetHero()->transform.Position(), 0);
    Knockback(GameUtil::Direction(away) * (rigidbody->mass * cells * BoardBuilder::cellSize / pushTime));
}

float Monster::Reach() const { return (anchors.size + GetHero()->anchors.size) / 2; }

void Monster::DropSkill() {
    skill.combo.clear();
    skill.repeatTarget = 0;
    Tweens::Kill(gameObject);  // some of them end the skill, which must not go on then
    schedule.Clear();
    if (const auto pattern = gameObject.Get<ShotPattern>()) pattern->Stop();
    StopActions();
    EndDash();
    if (!isShown) Show(*this);
    rigidbody->Stop();
    skill = {};
}

DamageInfo Monster::CreateDamage(const DamageSettings& settings) {
    DamageInfo damage = Unit::CreateDamage(settings);
    if (shot.effect.kind != EffectKind::None) damage.effect = shot.effect;
    return damage;
}

void Monster::RecalcStats() {
    const auto& rates = modifiers.attackRate;
    attack.current = RoundToInt(std::accumulate(rates.begin(), rates.end(), 1.0f) * attack.baseValue);
}

// Moving and running into things.

void Monster::ApplySpeedFactors() {
    if (!mover) return;
    float speed = moveSpeed;
    if (attractor.object && attractor.object->IsActive())
        speed -= (IsBoss() ? 0.4f : row->rank == Rank::Tough ? 0.8f : 1) * attractor.Score(moveSpeed);
    speed -= ItemEffects::OwnedValue(Abilities::slowMonsters) + PlayerSkillSet::OwnedFactor(Skills::slowMonsters);
    const float slowest = std::clamp(moveSpeed, 0.0f, 1.0f);
    mover->SetSpeed(std::max(slowest, moveSpeedFactor * speed), turnSpeed);
}

void Monster::Knockback(Vec3 force) {
    if (!skill.isDashing && !pushImmune) Unit::Knockback(force);
}

static bool HeroPushes() {
    return ItemEffects::HasItem(Abilities::pushingArmour) || ItemEffects::HasItem(Abilities::pushingShield);
}

void Monster::OnCollisionEnter(const Collision& collision) {
    if (dead || !row) return;
    if (freesCellsOnContact) OnBodyCollision(collision);
    GameObject& other = collision.other.gameObject;
    const bool isHero = other.tag == Tags::hero;
    const bool isCharging = skill.isDashing && other.tag != Tags::monster && !other.Get<ProjectileBase>();
    if (isHero) {
        DamageInfo touch{.amount = attack.baseValue, .source = this};
        touch.SetKind(HitKind::Contact);
        rigidbody->Stop();
        if (!holdFacing) other.Get<Unit>()->TakeHit(isCharging ? CreateDamage() : touch);
        if (HeroPushes() && !skill.isDashing && !pushImmune) BounceBack();
    }
    if (isCharging && skill.current > 0 && (isHero || !skill.noRecoil)) {
        if (!isHero) SoundManager::PlaySound(Sounds::bump);
        Recoil();
    }
    BounceOff(collision);
}

// So far, and with such a long rest, that it is back later than after a hop of its own.
void Monster::BounceBack() {
    forwardSpeed = 0;
    aiState->EnterState(MonsterState::Idle, 2 * pushTime);
    ThrowBack(4);
}

void Monster::OnCollisionStay(const Collision& collision) { BounceOff(collision); }

void Monster::Recoil() {
    StopActions();
    EndAction();
    rigidbody->Stop();
    PlayClip(States::hop, pushTime);
    Knockback(GameUtil::Forward(transform) * -45000.0f);
}

static bool StopsAll(const GameObject& object) {
    return object.tag == Tags::wall || object.tag == Tags::hero ||
           (LayerMask(Layers::obstacle, Layers::water) >> object.layer & 1);
}

// Whoever charges without end turns at whatever stops it.
void Monster::BounceOff(const Collision& collision) {
    const bool charges = skillEventIndex >= 0 && skillEvents[skillEventIndex].Calls("ChargeForward");
    if (!charges || !StopsAll(collision.other.gameObject)) return;
    const Vec3 ahead = GameUtil::Forward(transform);
    if (glm::dot(ahead, collision.normal) <= 0)
        transform.SetRotation(GameUtil::LookRotation(glm::reflect(ahead, collision.normal)));
}
