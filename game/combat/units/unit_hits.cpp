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

int Unit::TakeHit(DamageInfo damage) {
    if (dead || !gameObject.IsActive() || HasStatus(EffectKind::Invulnerable)) return 0;
    if (HasStatus(EffectKind::Guard)) {
        RemoveStatus(EffectKind::Guard);
        return 0;
    }
    if (!damage.ignoreHitCooldown && !StartHitCooldown()) return 0;

    int applied = 0;
    if (damage.forceMiss || RollDodge()) {
        OnDodge();
        hpBar->ShowPopupText({.kind = HitDisplay::Kind::Dodged}, 0);
    } else {
        damage = ModifyIncoming(std::move(damage));
        applied = Suffer(damage);
        if (damage.source) Answer(damage, applied);
    }
    onHurt.Send();
    damage.onHit.Send();
    if (damage.hitFx != UnitEffectKind::None) EffectPlayer::PlayIfRegistered(damage.hitFx, gameObject);
    return applied;
}

bool Unit::StartHitCooldown() {
    if (GameTime() - lastHitTime < hitCooldown) return false;
    lastHitTime = GameTime();
    return true;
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

Unit::Blow Unit::Weigh(const DamageInfo& damage) const {
    using Style = HitDisplay::Style;
    HitDisplay display;
    if (damage.displayMode == DisplayMode::Heavy) display.kind = HitDisplay::Kind::Marked;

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

int Unit::Suffer(const DamageInfo& damage) {
    Blow blow = Weigh(damage);
    const int shield = Shield(), all = hp + shield;
    if (blockCharges > 0) {
        SetBlockCharges(blockCharges - 1);
        EventBus::Send(Events::skillChanged, Skills::block);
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
    if (reflect.current > 0 && damage.kind != HitKind::Reflected)
        damage.source->TakeHit(
            {.amount = static_cast<int>(reflect.current * applied), .source = this, .kind = HitKind::Reflected});
    if (damage.allowLifesteal && damage.source->lifesteal > 0)
        damage.source->Heal(std::min(100, static_cast<int>(damage.source->lifesteal * applied)), Healing::Quiet);
    if (HasStatus(EffectKind::Thorns)) damage.source->ApplyStatusHits({StatusId::Frost});
}

void Unit::TakeStatusHit(DamageInfo damage) {
    const StatusId id = damage.statusId;
    const auto last = statusHitTimes.find(id);
    if (last != statusHitTimes.end() && GameTime() - last->second < 0.1) return;
    statusHitTimes[id] = GameTime();
    TakeHit(std::move(damage));
    ApplyStatusHits({id});
}

HitEffect Unit::LastingEffect(EffectKind kind, float seconds) {
    HitEffect effect{.kind = kind, .duration = seconds};
    if (kind == EffectKind::Burn) effect.value = 0.06f, effect.tickInterval = 0.4f;
    if (kind == EffectKind::Poison) effect.value = 0.1f, effect.tickInterval = 1;
    return effect;
}

void Unit::ApplyStatusHits(const std::vector<StatusId>& ids) {
    for (const StatusId id : ids) {
        if (!gameObject.IsActive()) return;
        if (id == StatusId::Poison) ApplyEffect(LastingEffect(EffectKind::Poison, 10));
        if (id == StatusId::Burn) ApplyEffect(LastingEffect(EffectKind::Burn, 2));
        if (id == StatusId::Frost || id == StatusId::Lightning) StatusDamage(id, 0.2f);
        if (id == StatusId::Frost) ApplyEffect({.kind = EffectKind::Frost, .duration = 1});
    }
}

void Unit::StatusDamage(StatusId id, float fraction) {
    DamageInfo damage{.amount = LevelController::get_Instance().HazardDamage(),
                      .showHitReaction = false,
                      .ignoreHitCooldown = true,
                      .statusId = id};
    TakeHit(std::move(damage.Scale(fraction)));
}
