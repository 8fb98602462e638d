#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/shots/lobbed_bomb.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/effects/camera_shake.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/core/rays.h"
#include "game/core/sound_manager.h"
#include "game/run/game_root.h"
#include "game/run/names.h"

#include <fmt/format.h>

// The three elements that strike others. They grow with their level, from 1 to 5.

void PlayerController::Strike(const HitEffect& effect) {
    if (effect.kind == EffectKind::Comet) CometStrike(effect);
    if (effect.kind == EffectKind::Fan) FanStrike(effect);
    if (effect.kind == EffectKind::Ring) BulletRing(effect);
}

static DamageInfo DamageOf(const HitEffect& effect, StatusId status) {
    return effect.caster->CreateDamage({.isShot = effect.casterFlag, .statusId = status}).Scale(effect.value);
}

// At level 5, the same comes once more, a moment later and a little smaller.
static void Echo(Unit& unit, HitEffect effect) {
    effect.level = 4;
    Tweens::Start(unit.gameObject).Interval(0.15f).Callback([&unit, effect] { unit.ApplyEffect(effect); });
}

void PlayerController::CometStrike(const HitEffect& effect) {
    const Vec3 up = FromEuler({0, 0, 75}) * Vec3(1, 0, 0);
    const auto shot =
        Fire(fmt::format(Prefabs::comet, std::min(effect.level, 3)), {.place = effect.point + 45.0f * up,
                                                                      .rotation = GameUtil::LookRotation(-up),
                                                                      .damage = DamageOf(effect, StatusId::Burn)});
    auto* comet = dynamic_cast<LobbedBomb*>(shot.Get());
    if (!comet) return;
    comet->onEnd.Add([comet, level = effect.level] {
        SoundManager::PlaySound(Sounds::blast);
        GameRoot::get_Instance().camera->Shake(0.76f);
        if (level >= 3) comet->Split({.count = 3, .damageFactor = 0.1f});
    });
    if (effect.level >= 2) comet->AddExtraBlast({.prefab = Prefabs::firePuddle, .damageFactor = 0.2f, .duration = 4});
    const auto others = EntityList::get_Instance().Seen();
    if (effect.level < 5 || others.empty()) return;
    HitEffect next = effect;
    next.point = Service<Random>().Pick(others)->transform.Position();
    Echo(*this, next);
}

void PlayerController::FanStrike(const HitEffect& effect) {
    const struct {
        int beams;
        bool stuns;
        float halfAngle, range;
    } levels[] = {{3, false, 10, 20}, {3, true, 10, 20}, {3, true, 10, 30}, {3, true, 10, 30}, {20, true, 60, 45}};
    if (effect.level < 1 || effect.level > 5) return;
    const auto& fan = levels[effect.level - 1];

    std::vector<Ref<GameObject>> beams;
    for (int i = 0; i <= fan.beams; ++i) {
        const auto beam = ObjectPool::Spawn(Prefabs::beam, PooledEffectGroup::get_Instance().effectHolder);
        if (!beam) break;
        const float yaw = i * 2 * fan.halfAngle / fan.beams - fan.halfAngle;
        const Vec3 way = FromEuler({0, yaw, 0}) * GameUtil::Forward(transform);
        const Vec3 start = firePoint->transform.Position();
        beam->Get<Line>()->points = {start, start + way * fan.range};
        beams.push_back(beam);
    }
    Tweens::Start(gameObject).Interval(0.3f).OnKill([this, beams] {
        for (const auto& each : beams)
            if (each) ObjectPool::Recycle(*each);
        canAct = true;
    });
    const auto hits = GameUtil::RaycastFan({.origin = GameUtil::WithY(transform.Position(), 1),
                                            .rotation = transform.Rotation(),
                                            .halfAngle = fan.halfAngle + 5,
                                            .length = fan.range,
                                            .mask = LayerMask(Layers::walker, Layers::flyer)});
    for (const Ref<Collider>& each : hits) {
        const Ref<Unit> unit = each ? each->gameObject.Get<Unit>() : nullptr;
        if (!unit) continue;
        unit->TakeHit(CreateDamage({.isShot = effect.casterFlag, .statusId = StatusId::Lightning}).Scale(effect.value));
        unit->StatusDamage(StatusId::Lightning, 0.2f, 8);
        if (fan.stuns) unit->ApplyEffect({.kind = EffectKind::Stun, .duration = 1});
    }
}

void PlayerController::BulletRing(const HitEffect& effect) {
    constexpr int count = 16;
    const Vec3 place = GameUtil::WithY(transform.Position(), firePoint->transform.Position().y);
    for (int i = 0; i < count; ++i) {
        const Quat rotation = transform.Rotation() * FromEuler({0, static_cast<float>(i * (360 / count)), 0});
        ShotStart start{.place = place, .rotation = rotation, .damage = DamageOf(effect, StatusId::Poison)};
        if (effect.level >= 1) start.statusIds = {StatusId::Poison};
        const auto shot = Fire(effect.prefab, start);
        if (!shot) return;
        shot->gameObject.layer = effect.level >= 2 ? Layers::heroFreeShot : Layers::heroShot;
        shot->penetration = effect.level >= 2;
        if (effect.level < 3) continue;
        shot->lifetime = 2;  // there and back
        Tweens::Start(shot->gameObject).FixedStep().Interval(1).Callback([&shot = *shot] { shot.speedFactor = -1; });
    }
    if (effect.level >= 5) Echo(*this, effect);
}
