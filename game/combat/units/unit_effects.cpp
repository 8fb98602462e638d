/*
 * Carries effects from their arrival to their end. ApplyEffect turns away what the unit is immune
 * to, lets ApplyModifier take the room modifiers, and hands the rest to the method for its kind;
 * most of what lasts goes through AddStatus into the list of statuses. UpdateStatuses works
 * through that list once a frame: it derives the speeds, lets effects tick and ends those that
 * have run out. Callbacks may change the list while it is being walked, so End and TickStatuses
 * hold no references into it across a call.
 */
#include "engine/base/clock.h"
#include "engine/base/rounding.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/names.h"
#include "game/combat/units/unit.h"
#include "game/core/effects/effects.h"
#include "game/core/geometry.h"
#include "game/core/sound_manager.h"
#include "game/run/names.h"
#include "game/run/run_rows.h"

#include <glm/geometric.hpp>

#include <algorithm>

using Kind = EffectKind;

// The list.

static auto Find(std::vector<HitEffect>& statuses, EffectKind kind) {
    return std::find_if(statuses.begin(), statuses.end(), [=](const HitEffect& each) { return each.kind == kind; });
}

static void End(std::vector<HitEffect>& statuses, std::vector<HitEffect>::iterator place) {
    // Taken out of the list before anything is called: onEnd may add or remove statuses itself,
    // which would make the iterator invalid.
    const HitEffect ended = std::move(*place);
    statuses.erase(place);
    GameUtil::StopEffect(ended.effectObject);
    if (ended.onEnd) ended.onEnd();
}

bool Unit::HasStatus(EffectKind kind) const {
    return std::any_of(statuses.begin(), statuses.end(), [=](const HitEffect& each) { return each.kind == kind; });
}

void Unit::AddStatus(HitEffect effect, UnitEffectKind visual, const std::function<void()>& onAdded) {
    if (visual != UnitEffectKind::None) effect.effectObject = EffectPlayer::PlayIfRegistered(visual, gameObject);
    if (effect.effectObject) {
        const EffectRow& row = EffectRow::Of(effect.kind);
        PlaceEffectAtAnchor(*effect.effectObject, row.anchorKind, row.baseSize);
    }
    const auto known = Find(statuses, effect.kind);
    if (known != statuses.end()) {  // it keeps its first callbacks
        // The longer time and the greater value win, each for itself: 2 seconds left at 0.5, met
        // by 3 seconds at 0.2, become 3 seconds at 0.5.
        known->duration = std::max(known->duration, effect.duration);
        known->value = std::max(known->value, effect.value);
        return;
    }
    statuses.push_back(std::move(effect));
    // Called for a new entry only, so a repeated buff doesn't put a second number into its list.
    if (onAdded) onAdded();
}

void Unit::RemoveStatus(EffectKind kind) {
    // Goes through End, so a status that is removed early is undone just like one that has run
    // out.
    if (const auto found = Find(statuses, kind); found != statuses.end()) End(statuses, found);
}

void Unit::TickStatuses() {
    // Backwards, so that erasing an entry doesn't make the loop skip the next one.
    for (std::size_t i = statuses.size(); i-- > 0;) {
        if (i >= statuses.size()) continue;  // a callback has ended others
        HitEffect& each = statuses[i];
        // Tested before the time is lowered, so a status that runs out in this frame ends in the
        // next. One that lasts forEver stays at infinity and never gets here.
        if (each.duration <= 0) {
            End(statuses, statuses.begin() + i);
            continue;
        }
        each.duration -= DeltaTime();
        if (each.tickInterval <= 0) continue;
        each.tickTimer -= DeltaTime();
        if (each.tickTimer > 0) continue;
        // Set anew, not added to, so there is at most one tick in a frame. A timer that starts at
        // 0 ticks in the first frame.
        each.tickTimer = each.tickInterval;
        // A copy, since a tick may end its own status and destroy the function in the list while
        // it runs. After the call, each may no longer be valid.
        if (const auto tick = each.onTick) tick(each.value);
    }
}

void Unit::PlaceEffectAtAnchor(GameObject& effect, Anchor anchor, float baseSize) {
    // Only ever enlarged: a unit of size 3 with a baseSize of 1.5 gets a factor of 2, a smaller
    // unit than the base keeps 1.
    GameUtil::ScaleEffect(effect, std::max(1.0f, anchors.size / baseSize));
    effect.transform.localPosition = anchor == Anchor::Top      ? anchors.top
                                     : anchor == Anchor::Center ? anchors.center
                                                                : Vec3(0, 0.1f, 0);
}

// What each kind does.

template <class List>
void Unit::AddBuff(HitEffect effect, UnitEffectKind visual, List Modifiers::*list, void (Unit::*recalc)()) {
    // Converted once, so that onEnd looks for exactly the number that was added: 12.7 becomes 12
    // in flatAttack both times.
    const auto value = static_cast<typename List::value_type>(effect.value);
    effect.onEnd = [=, this] {
        List& values = modifiers.*list;
        // Equal numbers are interchangeable, so any of them may go. There may be none left if
        // InitUnit has emptied the modifiers.
        if (const auto found = std::find(values.begin(), values.end(), value); found != values.end())
            values.erase(found);
        (this->*recalc)();
    };
    AddStatus(std::move(effect), visual, [=, this] {
        (modifiers.*list).push_back(value);
        (this->*recalc)();
    });
}

void Unit::AddShield(const HitEffect& effect, EffectKind companion) {
    // The old shield's end runs first, while its callback is still in place: it stops the old
    // picture and removes the companion. The points left in the bar are not taken away here.
    if (const auto breakOld = Shield() > 0 ? hpBar->onExtraGone : nullptr) breakOld();
    const bool reflects = effect.kind == Kind::ReflectingShield;
    if (reflects) SoundManager::PlaySound(Sounds::shieldUp);
    // A value of 0.2 for a maxHp of 500 gives 100 points at a ShieldPower of 1.
    hpBar->AddExtra(RoundToInt(effect.value * ShieldPower() * maxHp));
    const auto shield = EffectPlayer::PlayByName(reflects ? Prefabs::mirrorShield : Prefabs::shield, gameObject);
    hpBar->onExtraGone = [=, this, onBroken = effect.onBroken] {
        if (reflects) SoundManager::PlaySound(Sounds::shieldBreak);
        GameUtil::StopEffect(shield);
        EffectPlayer::PlayIfRegistered(UnitEffectKind::ShieldBreak, gameObject);
        RemoveStatus(companion);
        if (onBroken) onBroken();
    };
}

void Unit::PullTo(const HitEffect& effect) {
    // A second pull would move the unit twice at once, so it is ignored while the first status
    // stands.
    if (pushImmune || HasStatus(effect.kind)) return;
    AddStatus(effect);
    const Vec3 place = transform.Position(), end = GameUtil::WithY(effect.point, 0);
    // Aims 0.1 beyond the point. From 0 to a point 3 away the way is 3.1, and at a value of 10 it
    // takes 0.31 seconds.
    const Vec3 way = end + 0.1f * GameUtil::Direction(end - GameUtil::WithY(place, 0)) - place;
    const Vec3 velocity = GameUtil::Direction(way) * effect.value;
    // The value is the speed and divides the way, so it must be above 0. The status has its own
    // duration and doesn't end with this movement.
    Tweens::Start(gameObject).FixedStep().Interval(glm::length(way) / effect.value).OnUpdate([=, this] {
        if (hitCollider->IsActive()) Slide(velocity * DeltaTime());  // gone or dug in, no wall would stop it
    });
}

bool Unit::ApplyModifier(const HitEffect& effect) {
    static const std::map<EffectKind, StatusId> factors = {{Kind::BurnFactor, StatusId::Burn},
                                                           {Kind::FrostFactor, StatusId::Frost},
                                                           {Kind::LightningFactor, StatusId::Lightning},
                                                           {Kind::PoisonFactor, StatusId::Poison}};
    // The kind's number is also the id of its row, and the strength comes from that row, not from
    // the effect. Without a row, ApplyEffect goes on as usual.
    const ModifierRow* rule = DataTable<ModifierRow>::Get(static_cast<int>(effect.kind));
    if (!rule) return false;
    if (const auto found = factors.find(effect.kind); found != factors.end()) {
        // Replaces an earlier factor instead of multiplying it.
        statusFactors[found->second] = rule->value;
        return true;
    }
    switch (effect.kind) {
        case Kind::MoreHealth:
            AddStatus(effect);
            // A value of 0.2 turns 500 into 600, and the unit is filled up. Each further call
            // builds on the raised number.
            maxHp = RoundToInt((1 + rule->value) * maxHp);
            SetHp(maxHp);
            return true;
        case Kind::MoreAttack:
            // Changes the base, so that the recalculation that follows starts from it.
            attack.baseValue = RoundToInt((1 + rule->value) * attack.baseValue);
            RecalcStats();
            return true;
        case Kind::SafeStart: ApplyEffect({.kind = Kind::Invulnerable, .duration = rule->value}); return true;
        case Kind::ExtraLife: ++extraLives; return true;
        // StunProof and DeathProof end up here even with a row: ApplyEffect then lists them as
        // statuses.
        default: return false;
    }
}

void Unit::ApplyEffect(HitEffect effect) {
    if (effect.kind == Kind::None) return;
    const auto& blockers = EffectRow::Of(effect.kind).blockingStatuses;
    // Blockers come before everything else, so immunity also holds for modifiers and for effects
    // that are applied from within others.
    if (std::any_of(blockers.begin(), blockers.end(), [this](EffectKind each) { return HasStatus(each); })) return;
    if (ApplyModifier(effect)) return;
    switch (effect.kind) {
        case Kind::Stun: return Stun(effect.duration);
        case Kind::Confuse: return ControlKind3(effect.duration);
        case Kind::Pin: return ControlKind4(effect.duration);
        case Kind::Pull: return PullTo(effect);
        case Kind::Comet:
        case Kind::Fan:
        case Kind::Ring: return Strike(effect);

        // The shield must come first: breaking an old one removes Thorns, which would take the new
        // ones along.
        case Kind::Shield: AddShield(effect, Kind::Thorns); return ApplyEffect({.kind = Kind::Thorns, .duration = 20});
        case Kind::ReflectingShield: return AddShield(effect, Kind::Reflect);

        case Kind::Thorns:
        case Kind::Mark:
        case Kind::Focus:
        case Kind::StunProof:
        case Kind::DeathProof: return AddStatus(std::move(effect));
        case Kind::Slow: return AddStatus(std::move(effect), UnitEffectKind::Slow);
        case Kind::Haste: return AddStatus(std::move(effect), UnitEffectKind::Haste);
        case Kind::Frost: return AddStatus(std::move(effect), UnitEffectKind::Frost);
        case Kind::Invulnerable: return AddStatus(std::move(effect), UnitEffectKind::Invulnerable);
        case Kind::Disarm: return AddStatus(std::move(effect), UnitEffectKind::Disarm);
        case Kind::Guard:
            // End calls this however the status goes, so the break is also seen when the time runs
            // out.
            effect.onEnd = [this] { EffectPlayer::PlayIfRegistered(UnitEffectKind::GuardBreak, gameObject); };
            return AddStatus(std::move(effect), UnitEffectKind::Guard);

        case Kind::Burn:
            // The effect must bring its own tickInterval, since at 0 TickStatuses never calls
            // this.
            effect.onTick = [this](float value) { StatusDamage(StatusId::Burn, value); };
            return AddStatus(std::move(effect), UnitEffectKind::Burn);
        case Kind::Poison:
            effect.onTick = [this](float value) { StatusDamage(StatusId::Poison, value); };
            return AddStatus(std::move(effect), UnitEffectKind::Poison);

        case Kind::Rage: return AddBuff(effect, UnitEffectKind::Rage, &Modifiers::attackRate, &Unit::RecalcStats);
        case Kind::Attack: return AddBuff(effect, UnitEffectKind::Rage, &Modifiers::flatAttack, &Unit::RecalcStats);
        case Kind::CritDamage: return AddBuff(effect, UnitEffectKind::None, &Modifiers::critDamage, &Unit::RecalcStats);
        case Kind::CritChance:
            return AddBuff(effect, UnitEffectKind::None, &Modifiers::critChance, &Unit::RecalcCritChance);
        case Kind::Reflect: return AddBuff(effect, UnitEffectKind::Reflect, &Modifiers::reflect, &Unit::RecalcReflect);
        default: return;
    }
}

// Only shows the clip. The seconds are not kept here; a unit that has to stand still for that long
// overrides this.
void Unit::Stun(float) {
    if (animator && !dead) animator->Play(States::stunned);
}

// Every frame.

void Unit::UpdateStatuses() {
    RunSchedule();
    const char* end = IsBoss() ? States::bossDeath : States::death;
    // Asked in every frame, so another clip that gets in between can't keep a dead unit from its
    // last one.
    if (dead && !fuseBurns && animator && animator->State() != end) animator->Play(end);
    CheckGroundZone();
    const float before = animSpeedFactor;
    // Before the ticks, so a status that ends in this frame still counts for the speed until the
    // next.
    UpdateSpeedFactors();
    TickStatuses();
    ApplySpeedFactors();
    // Only on a change, so that a speed set elsewhere isn't overwritten in each frame.
    if (animSpeedFactor != before) SetAnimSpeed(animSpeedFactor);
}

void Unit::CheckGroundZone() {  // frost on the floor holds whoever stays in it
    // Looks down from 10 above the unit to its own height, at the layer of ground zones alone.
    const auto hit =
        Physics::Raycast(transform.Position() + Vec3(0, 10, 0), {0, -1, 0}, 10, LayerMask(Layers::groundZone));
    const Ref<DamageZone> zone = hit ? hit->collider->gameObject.Get<DamageZone>() : nullptr;
    if (!zone || zone->targetTag != gameObject.tag || zone->statusId != StatusId::Frost) {
        // Leaving the frost, even for one frame, starts the count again. With a hitInterval of 1,
        // a unit is pinned for half a second after about a second inside, and then the count
        // begins anew.
        groundZoneTime = 0;
    } else if (groundZoneTime < zone->hitInterval) {
        groundZoneTime += DeltaTime();
    } else {
        groundZoneTime = 0;
        ApplyEffect({.kind = Kind::Pin, .duration = 0.5f});
    }
}

void Unit::UpdateSpeedFactors() {
    moveSpeedFactor = animSpeedFactor = 1;
    for (const HitEffect& each : statuses) {
        // Haste sets the factor and the others take from it, in the order of the list: Haste of
        // 1.5, then Slow, then Frost at its usual 0.5 leave 0.5.
        if (each.kind == Kind::Haste) moveSpeedFactor = each.value;
        if (each.kind == Kind::Slow) moveSpeedFactor -= 0.5f;
        if (each.kind != Kind::Frost) continue;
        moveSpeedFactor -= frostSlow.move;
        animSpeedFactor *= 1 - frostSlow.animation;
    }
    // Slow and Frost together already reach 0, and a larger share of frost would go below it and
    // turn the walk around.
    moveSpeedFactor = std::max(moveSpeedFactor, 0.0f);
}
