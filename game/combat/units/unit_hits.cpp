#include "engine/base/clock.h"
#include "game/combat/units/names.h"
#include "game/combat/units/unit.h"
#include "game/framework/event_bus.h"
#include "game/run/level_controller.h"

// What a hit does, in the order that decides who lives.

struct Unit::Blow {
    int applied;  // what it takes away
    int shown;    // the number over the unit, which may be more than it had
    HitDisplay display;
};

DamageInfo Unit::CreateDamage(const DamageSettings& settings) {
    return {.amount = settings.amount != 0 ? settings.amount : attack.current,
            .source = this,
            .displayMode = settings.displayMode};
}

int Unit::TakeHit(DamageInfo damage, bool markNumber) {
    if (dead || !gameObject.IsActive() || HasStatus(EffectKind::Invulnerable)) return 0;
    if (HasStatus(EffectKind::Guard)) {
        RemoveStatus(EffectKind::Guard);
        return 0;
    }
    if (!damage.ignoreHitCooldown && IsTooSoon()) return 0;

    int applied = 0;
    if (damage.forceMiss || RollDodge()) {
        OnDodge();
        hpBar->ShowPopupText({.kind = HitDisplay::Kind::Dodged}, 0);
    } else {
        damage = ModifyIncoming(std::move(damage));
        applied = Suffer(damage, markNumber);
        if (damage.source) Answer(damage, applied);
    }
    onHurt.Send();
    damage.onHit.Send();
    if (damage.hitFx != UnitEffectKind::None) EffectPlayer::PlayIfRegistered(damage.hitFx, gameObject);
    return applied;
}

bool Unit::IsTooSoon() {
    if (GameTime() - lastHitTime < hitCooldown) return true;
    lastHitTime = GameTime();
    return false;
}

DamageInfo Unit::ModifyIncoming(DamageInfo damage) const {
    if (HasStatus(EffectKind::DeathProof)) damage.lethal = false;
    if (HasStatus(EffectKind::StunProof) && damage.effect.kind == EffectKind::Stun)
        damage.effect.kind = EffectKind::None;
    if (const auto factor = statusFactors.find(damage.statusId); factor != statusFactors.end())
        damage.Scale(factor->second);
    return damage;
}

static HitDisplay DisplayOf(StatusId status, HitDisplay usual) {
    using Kind = HitDisplay::Kind;
    switch (status) {
        case StatusId::Poison: return {Kind::Poison, HitDisplay::Style::Status};
        case StatusId::Burn: return {Kind::Burn, HitDisplay::Style::Status};
        case StatusId::Frost: return {Kind::Frost, HitDisplay::Style::Status};
        case StatusId::Lightning: return {Kind::Lightning, HitDisplay::Style::Status};
        case StatusId::None: break;
    }
    return usual;
}

Unit::Blow Unit::Weigh(const DamageInfo& damage, bool markNumber) const {
    using Style = HitDisplay::Style;
    HitDisplay display;
    if (markNumber || damage.displayMode == DisplayMode::Heavy) display.kind = HitDisplay::Kind::Marked;

    int amount = damage.amount;
    if (damage.kind != HitKind::Self) amount = static_cast<int>((1 - damageReduction) * amount);
    const int all = hp + Shield();
    if (damage.lethal || damage.execute) {
        display.style = damage.lethal ? Style::Lethal : Style::Execute;
        return {all, amount, display};
    }
    if (damage.critMultiplier >= 1) amount = static_cast<int>(damage.critMultiplier * amount);
    display = DisplayOf(damage.statusId, display);
    if (damage.critMultiplier > 1) display.style = Style::Critical;
    display.quiet = damage.statusId != StatusId::None && damage.ignoreHitCooldown;
    return {all > 0 ? std::min(amount, all) : amount, amount, display};
}

int Unit::Suffer(const DamageInfo& damage, bool markNumber) {
    Blow blow = Weigh(damage, markNumber);
    const int shield = Shield(), all = hp + shield;
    if (blockCharges > 0) {
        SetBlockCharges(blockCharges - 1);
        EventBus::Send(Events::skillChanged, 104);
        blow.applied = std::min(1, all - 1);  // which never kills
        blow.display.kind = HitDisplay::Kind::Blocked;
    } else if (blow.applied < all) {
        blow.applied = std::max(blow.applied, 1);
    }
    if (blow.applied < all) {
        blow.shown = std::max(blow.shown, 1);
        hpBar->AddExtra(-blow.applied);
        hp -= std::max(blow.applied - shield, 0);
    } else {
        hp = SurviveLethal(blow.applied);
        hpBar->AddExtra(-shield);
    }
    if (hp > 0) ApplyEffect(damage.effect);
    hpBar->SetValue(hp, Shield(), maxHp);
    hpBar->ShowPopupText(blow.display, blow.shown);
    return blow.applied;
}

void Unit::Answer(const DamageInfo& damage, int applied) {
    const bool isReflected = damage.kind == HitKind::HeroReflects || damage.kind == HitKind::MonsterReflects;
    if (reflect.current > 0 && !isReflected)
        damage.source->TakeHit(
            {.amount = static_cast<int>(reflect.current * applied), .source = this, .kind = ReflectedKind()});
    if (damage.allowLifesteal && damage.source->lifesteal > 0)
        damage.source->Heal(std::min(100, static_cast<int>(damage.source->lifesteal * applied)), Healing::Quiet);
    if (HasStatus(EffectKind::Thorns)) damage.source->ApplyStatusHit(StatusId::Frost, 0.2f);
}

int Unit::TakeStatusHit(DamageInfo damage) {
    const StatusId id = damage.statusId;
    const auto last = statusHitTimes.find(id);
    if (last != statusHitTimes.end() && GameTime() - last->second < 0.1) return 0;
    statusHitTimes[id] = GameTime();
    const int applied = TakeHit(std::move(damage));
    ApplyStatusHits({id});
    return applied;
}

void Unit::ApplyStatusHits(const std::vector<StatusId>& ids) {
    static const std::map<StatusId, float> fractions = {
        {StatusId::Poison, 0.1f}, {StatusId::Burn, 0.06f}, {StatusId::Frost, 0.2f}, {StatusId::Lightning, 0.2f}};
    for (const StatusId id : ids)
        if (const auto found = fractions.find(id); found != fractions.end() && gameObject.IsActive())
            ApplyStatusHit(id, found->second);
}

void Unit::ApplyStatusHit(StatusId id, float fraction) {
    switch (id) {
        case StatusId::Poison:
            return ApplyEffect({.kind = EffectKind::Poison, .value = fraction, .duration = 10, .tickInterval = 1});
        case StatusId::Burn:
            return ApplyEffect({.kind = EffectKind::Burn, .value = fraction, .duration = 2, .tickInterval = 0.4f});
        case StatusId::Frost:
            StatusDamage(id, fraction);
            return ApplyEffect({.kind = EffectKind::Frost, .duration = 1});
        case StatusId::Lightning: return StatusDamage(id, fraction, 8);
        case StatusId::None: return;
    }
}

void Unit::StatusDamage(StatusId id, float fraction, float) {
    DamageInfo damage{.amount = LevelController::get_Instance().HazardDamage(),
                      .showHitReaction = false,
                      .ignoreHitCooldown = true,
                      .statusId = id};
    TakeHit(std::move(damage.Scale(fraction)));
}
