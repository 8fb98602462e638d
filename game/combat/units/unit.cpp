/*
 * Keeps what all units share outside of hits and effects: set-up, health and its bar, the mark
 * over the head, pushes and the place that draws the unit. InitUnit has to run first, since nearly
 * everything here uses the bar, the collider or the body that it finds. The shield is stored in
 * the bar and not in the unit, so health and shield are shown together through SetHp. Chances are
 * worked out anew from a base value and the list of buffs.
 */
#include "game/combat/units/unit.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "engine/ui/ui.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/object_pool.h"
#include "game/core/rays.h"
#include "game/framework/event_bus.h"
#include "game/run/board_builder.h"
#include "game/run/names.h"

#include <glm/geometric.hpp>

#include <numeric>

void Unit::InitUnit(const std::string& barPrefab) {
    modifiers = {};
    // No onEnd runs here. The buffs' callbacks would only take their numbers out of the modifiers,
    // which are empty by now.
    statuses.clear();
    tweens.clear();
    body = gameObject.Find(Parts::body);
    firePoint = gameObject.Find(Parts::firePoint);
    rigidbody = gameObject.Get<Rigidbody>();
    hitCollider = gameObject.Get<Collider>();
    if (!hpBar) hpBar = ObjectPool::Spawn(barPrefab, gameObject)->GetInChildren<ValueBar>();
    // Needs both the collider and the bar, so it comes after they are set.
    ComputeEffectAnchors();
    hitCollider->SetEnabled(true);
    hpBar->gameObject.SetActive(true);
    dead = false;
    hp = maxHp;
}

void Unit::ComputeEffectAnchors() {
    const Bounds bounds = hitCollider->GetBounds();
    const Vec3 size = bounds.max - bounds.min;
    // With bounds from 0 to 2 in height and the unit at 0, the center is at 1 and the top at 2.
    // Only the height is taken from the bounds; sideways the anchors stay on the unit.
    anchors.center = {0, (bounds.min.y + bounds.max.y) / 2 - transform.Position().y, 0};
    anchors.top = anchors.center + Vec3(0, size.y / 2, 0);
    anchors.size = std::max(size.x, size.z);
    hpBar->transform.localPosition = anchors.top;
}

// Sets the state only. UpdateStatuses sees it and plays the clip of the death, unless a fuse still
// burns.
void Unit::Die() {
    gameObject.SetActive(true);
    hpBar->gameObject.SetActive(false);
    dead = true;
    hitCollider->SetEnabled(false);
}

void Unit::SetHp(int value) {
    // Capped at the top only: a value below 0 stays as it is, and nobody dies here.
    hp = std::min(value, maxHp);
    hpBar->SetValue(hp, Shield(), maxHp);
}

void Unit::Heal(int amount, Healing how) {
    if (dead || amount == 0) return;
    const int before = hp;
    SetHp(hp + amount);
    // At full health, Quiet shows nothing while Usual still shows its number.
    if (how == Healing::Unseen || (how == Healing::Quiet && hp == before)) return;
    // Shows the amount asked for: 10 appears even if 95 of 100 could only rise by 5.
    hpBar->ShowPopupText({.kind = HitDisplay::Kind::Healed, .style = HitDisplay::Style::Heal}, amount);
}

void Unit::RefreshHp() { SetHp(hp); }

void Unit::DecayShield() {  // an eighth of its peak in a second, but at least 1 in a step
    if (!hpBar || Shield() <= 0) return;
    // With a ShieldTime of 2, each step adds 0.5, so the shield loses something in every second
    // step and lasts twice as long.
    shieldSteps += 1 / ShieldTime();
    if (shieldSteps < 1) return;
    --shieldSteps;
    // In steps of 0.02 seconds, a peak of 800 loses 2 at a time. A peak of 100 would lose 0.25,
    // which rounds to 0, so it loses 1.
    hpBar->AddExtra(-std::max(RoundToInt(DeltaTime() * hpBar->peakExtra * 0.125f), 1));
}

template <class T>
static T Sum(const std::vector<T>& list) {
    return std::accumulate(list.begin(), list.end(), T{});
}

// Added up from the base each time, so a buff that ends leaves no rounding error behind: 0.1 with
// buffs of 0.2 and 0.1 gives 0.4.
void Unit::RecalcCritChance() { critChance.current = critChance.baseValue + Sum(modifiers.critChance); }
void Unit::RecalcReflect() { reflect.current = reflect.baseValue + Sum(modifiers.reflect); }

bool Unit::RollDodge() { return Service<Random>().Chance(dodgeChance); }
float Unit::RollCritMultiplier() { return Service<Random>().Chance(critChance.current) ? critDamage : 1; }

void Unit::SetAnimSpeed(float speed) {
    if (usesTimelines) ActorBase::SetAnimSpeed(speed);
    else animator->speed = speed;
}

void Unit::EndMovement(const std::string& name) {
    if (const Ref<Timeline> running = tweens[name]) running->Kill();
}

void Unit::SetMoving(bool moving) {
    if (animator) animator->SetBool(Parameters::moving, moving);
    SetMoveIndicator(moving);
}

void Unit::SetMoveIndicator(bool shown) {
    if (const auto indicator = gameObject.Find(Parts::moveIndicator)) indicator->SetActive(shown);
}

static Ref<Graphic> MarkOf(const Unit& unit) {
    const auto& mark = unit.hpBar->mark;
    return mark ? mark->GetInChildren<Graphic>() : nullptr;
}

bool Unit::IsTargetMarkShown() const { return hpBar->mark && hpBar->mark->IsActive(); }

void Unit::ShowTargetMark(bool shown) {
    if (const auto picture = MarkOf(*this)) {
        // Ends a running fade, whose callback would otherwise hide the mark again.
        Tweens::Kill(picture);
        picture->color.alpha = 255;
    }
    hpBar->ShowMark(shown);
}

void Unit::FlashTargetMark() {
    const auto picture = MarkOf(*this);
    // An alpha below 255 means that a fade has begun, so repeated calls don't restart it.
    // ShowTargetMark sets the alpha back.
    if (!picture || !IsTargetMarkShown() || picture->color.alpha < 255) return;
    Tweens::Start(picture).Append(FadeTo(picture, 0).In(1).With(Ease::Linear)).Callback([this] {
        hpBar->ShowMark(false);
    });
}

void Unit::Knockback(Vec3 force) {
    rigidbody->AddImpulse(force);
    Tweens::Start(this).Interval(pushTime).Callback([this] { rigidbody->Stop(); });
}

bool Unit::Slide(Vec3 way) {
    // Moves without looking for walls; a unit that has to heed them overrides this.
    transform.SetPosition(transform.Position() + way);
    return true;
}

void Unit::OnBodyCollision(const Collision& collision) {
    if (rigidbody) rigidbody->Stop();
    GameObject& other = collision.other.gameObject;
    if (freesCellsOnContact && other.layer == Layers::obstacle) BoardBuilder::get_Instance().FreeCellAt(other);
}

std::vector<Ref<Unit>> Unit::FindOnRays(const GameUtil::Fan& fan) {
    std::vector<Ref<Unit>> found;
    for (const Ref<Collider>& each : GameUtil::RaycastFan(fan))
        if (const auto unit = each->gameObject.Get<Unit>()) found.push_back(unit);
    return found;
}

void Unit::ConsiderTarget(const Attractor& candidate) {
    const bool isFree = !attractor.object || !attractor.object->IsActive();
    // At a moveSpeed of 3, a weight of 2 scores 6 and beats a fixed score of 5. On a tie the
    // present one stays, and one whose object is gone or inactive gives way to any candidate.
    if (isFree || attractor.Score(moveSpeed) < candidate.Score(moveSpeed)) attractor = candidate;
}

void Unit::ForgetTarget(const GameObject& object) {
    // Compared first, so that a place that vanishes doesn't take away another one that has
    // replaced it.
    if (attractor.object.Get() == &object) attractor = {};
}

void Unit::SetBlockCharges(int charges) {
    // Set before the event goes out, so that listeners read the new number.
    blockCharges = charges;
    EventBus::Send(Events::chargesChanged, Skills::block);
}

void Unit::SetCharges116(int charges) {
    charges116 = charges;
    EventBus::Send(Events::chargesChanged, Skills::sureCrits);
}
