#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/effects/lightning_line.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"
#include "game/framework/event_bus.h"
#include "game/run/game_root.h"

#include <fmt/format.h>
#include <glm/geometric.hpp>

// What a hit does to a monster besides the usual, and how it is held up.

constexpr float freshTime = 0.1f;  // in which nothing hurts it

int Monster::TakeHit(DamageInfo damage) {
    if (dead || GameTime() - startTime < freshTime) return 0;
    if (Class() == MonsterClass::Walker) damage.amount += damage.bonusVsKind1;
    if (Class() == MonsterClass::Flyer) damage.amount += damage.bonusVsKind2;
    if (IsBoss()) {
        if (PlayerSkillSet::Has(Skills::bossHunter)) damage.amount += damage.bonusVsBoss;
        if (GetHero()) damage.amount = RoundToInt(GetHero()->stats.stat13 * damage.amount);
        damage.lethal = false;
    } else if (damage.kind == HitKind::Attack) {
        RollExecute(damage);
    }
    if (damage.showHitReaction) {
        SoundManager::PlaySound(fmt::format(Sounds::hit, MemberName(row->hitFxId)));
        PlayHitReaction();
        EffectPlayer::PlayWithBase(row->hitFxId, gameObject);
    }
    const int applied = Unit::TakeHit(damage);
    if (GameRoot::get_Instance().damageLog) NoteHit(damage);
    if (IsBoss()) EventBus::Send(Events::bossHealth);
    if (hp > 0) return applied;
    if (extraLives <= 0) {
        Die();
        return applied;
    }
    --extraLives;
    EffectPlayer::PlayIfRegistered(UnitEffectKind::ExtraLife, gameObject);
    Heal(HealthOfALife());
    return applied;
}

int Monster::HealthOfALife() const {
    return RoundToInt(DataTable<ModifierRow>::Need(static_cast<int>(EffectKind::ExtraLife)).value * maxHp);
}

void Monster::NoteHit(const DamageInfo& damage) {
    if (damageBatch.empty()) Tweens::Start(this).Interval(2).Callback([this] { ShowDamageBatch(); });
    damageBatch.push_back(damage);
}

void Monster::ShowDamageBatch() {
    std::string line = gameObject.name + ':';
    for (std::size_t i = 0; i < damageBatch.size(); ++i) {
        const DamageInfo& each = damageBatch[i];
        const std::string source = each.source ? each.source->gameObject.name : "nobody";
        line += fmt::format(" {}. {} by {} {}", i + 1, each.amount, source, MemberName(each.statusId));
    }
    damageBatch.clear();
    LogNote(line);
}

// Hero 1's first strike may end it at once, if it is a strong one.
void Monster::RollExecute(DamageInfo& damage) {
    const bool isFirst = !std::exchange(firstStrikeDone, true);
    if (isFirst && GetHero() && GetHero()->heroKind == HeroId::Squire && damage.amount >= RoundToInt(maxHp * 0.4f))
        damage.execute = Service<Random>().Chance(GetHero()->stats.executeChance);
}

void Monster::PlayHitReaction() {
    constexpr int top = 1;  // the animator's layer
    if (animator && animator->State(top).empty())
        animator->Play(row->hitReaction == HitReaction::Shaken ? States::shaken : States::hit);
}

void Monster::SetSlowed(bool slowed) {
    if (slowed) AddStatus({.kind = EffectKind::Frost, .duration = forEver});
    else RemoveStatus(EffectKind::Frost);
}

// Control: it stands, drops what it was doing, and takes it up again afterwards.

void Monster::ApplyControl(HitEffect control, UnitEffectKind visual) {
    if (dead || IsBoss()) return;
    const MonsterState before = aiState->state;
    aiState->EnterState(MonsterState::Idle, control.duration);
    DropSkill();
    targetable = false;
    Unit::Stun(control.duration);
    AddStatus({.kind = EffectKind::Held, .duration = control.duration, .onEnd = [this, before] {
                   if (dead) return;
                   targetable = true;
                   animator->Play(States::idle);
                   aiState->EnterState(before);
               }});
    AddStatus(std::move(control), visual);
}

void Monster::Stun(float seconds) {
    ApplyControl({.kind = EffectKind::Stun, .duration = seconds}, UnitEffectKind::Stun);
}

void Monster::ControlKind4(float seconds) {
    if (row->rank == Rank::Common) seconds *= 2;
    ApplyControl({.kind = EffectKind::Pin, .duration = seconds}, UnitEffectKind::Pin);
}

void Monster::ControlKind3(float seconds) {
    const auto wander = [this](float) {
        if (HasStatus(EffectKind::Stun) || HasStatus(EffectKind::Pin)) return;
        SetMoving(true);
        MoveToRandomPoint(*this);
    };
    ApplyControl({.kind = EffectKind::Confuse,
                  .duration = seconds,
                  .tickInterval = 0.2f,
                  .onTick = wander,
                  .onEnd = [this] { SetMoving(true); }},
                 UnitEffectKind::Confuse);
}

// The hero's statuses hurt by the hero's attack.
void Monster::StatusDamage(StatusId id, float fraction) {
    DamageInfo hit = Hero().CreateDamage();
    hit.Scale(Hero().stats.StatusFactor(id) * fraction);
    hit.statusId = id;
    hit.showHitReaction = false;
    hit.ignoreHitCooldown = id == StatusId::Poison || id == StatusId::Burn;
    if (id == StatusId::Lightning) StrikeLightning(hit);
    else TakeHit(hit);
}

static void DrawBolt(const Monster& from, const Unit& to) {
    const auto bolt = PooledEffectGroup::Spawn(Prefabs::lightning);
    if (!bolt) return;
    LightningLine& line = *bolt->Get<LightningLine>();
    line.startObject = from.gameObject;
    line.endObject = to.gameObject;
    line.height = to.anchors.center.y;
    ObjectPool::RecycleAfter(*bolt, 0.3f);
}

// Lightning jumps to all others around, but starts only once at a time from each.
void Monster::StrikeLightning(const DamageInfo& hit) {
    constexpr float rest = 0.3f, reach = 8;
    if (GameTime() - lastLightningTime < rest) return;
    lastLightningTime = GameTime();
    SoundManager::PlaySound(Sounds::lightning);
    std::vector<Ref<Unit>> others = EntityList::get_Instance().Seen();
    std::erase_if(others, [this](const Ref<Unit>& each) {
        return each.Get() == this || glm::distance(each->transform.Position(), transform.Position()) >= reach;
    });
    if (others.empty()) DrawBolt(*this, *this);
    TakeHit(hit);
    for (const Ref<Unit>& each : others) {
        DrawBolt(*this, *each);
        each->TakeHit(hit);
    }
}

void Monster::ComputeEffectAnchors() {
    Unit::ComputeEffectAnchors();
    if (Class() != MonsterClass::Flyer) return;
    anchors.top.y += 1;
    hpBar->transform.localPosition = anchors.top;
}
