#include "engine/base/clock.h"
#include "engine/base/rounding.h"
#include "engine/motion/animator.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/combat/monsters/monster_steps.h"
#include "game/combat/monsters/mover.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/names.h"
#include "game/core/effects/effect_player.h"
#include "game/core/effects/effects.h"
#include "game/core/geometry.h"
#include "game/core/names.h"
#include "game/core/object_pool.h"
#include "game/core/rays.h"

#include <algorithm>

// What burns all in its way, without a shot.

// Rays.

static void ShowRays(Vec3 origin, Quat rotation, float halfAngle, float reach) {
    const auto effect = EffectPlayer::SpawnAndPlay(Effects::rays, origin, rotation);
    const auto rays = effect ? effect->Get<Particles>() : nullptr;
    if (!rays) return;
    rays->cone = 2 * halfAngle;
    rays->speed = {reach / rays->lifetime.to / 2, reach / rays->lifetime.to};
}

void RayFanFrom(Monster& monster, float halfAngle, float reach, float forwards, float right) {
    const Transform& at = monster.transform;
    const Vec3 origin =
        GameUtil::WithY(at.Position(), 1) + GameUtil::Forward(at) * forwards + GameUtil::Right(at) * right;
    ShowRays(origin, at.Rotation(), halfAngle, reach);
    for (const auto& each : Unit::FindOnRays({.origin = origin,
                            .rotation = at.Rotation(),
                            .halfAngle = halfAngle,
                            .count = RoundToInt(std::clamp(halfAngle * 1.5f, 1.0f, 270.0f)),
                            .length = reach,
                            .mask = LayerMask(Layers::hero)}))
        each->TakeHit(DamageOf(monster, HitKind::Contact));
}

void RayFan(Monster& monster, float halfAngle, float reach) { RayFanFrom(monster, halfAngle, reach, 0, 0); }

// Beams.

static Ref<Line> TakeBeam(Monster& monster) {
    const auto free =
        std::ranges::find_if(monster.beamLines, [](const auto& each) { return !each->gameObject.IsActiveSelf(); });
    if (free != monster.beamLines.end()) {
        (*free)->gameObject.SetActive(true);
        return *free;
    }
    const auto object = ObjectPool::Spawn(Prefabs::hotBeam, monster.gameObject);
    return object ? monster.beamLines.emplace_back(object->Get<Line>()) : nullptr;
}

// The ray begins a little before the monster, and stops at the wall.
static void TraceLaser(Monster& monster, Line& line, Quat rotation, unsigned mask) {
    constexpr float gap = 2;
    const Vec3 way = rotation * Vec3(0, 0, 1), middle = GameUtil::WithY(monster.transform.Position(), 1.5f);
    const auto wall = Physics::Raycast(middle, way, 100, LayerMask(Layers::wall));
    if (!wall) return;
    const Vec3 start = middle + std::min(gap, wall->distance) * way;
    line.points = {start, wall->point};
    line.gameObject.Find(Parts::beamStart)->transform.SetPosition(start);
    line.gameObject.Find(Parts::beamEnd)->transform.SetPosition(wall->point);
    for (const Ref<Collider>& each : GameUtil::LineHits(line, mask))
        if (const auto unit = each->gameObject.Get<Unit>()) unit->TakeHit(DamageOf(monster, HitKind::Shot));
}

void SweepLasers(Monster& monster, float yaw, float spread, Repeats count, Burnt who, float seconds, float turnRate) {
    std::vector<Ref<Line>> beams;
    for (int i = 0; i < count; ++i)
        if (const auto beam = TakeBeam(monster)) beams.push_back(beam);
    const Quat first = monster.transform.Rotation() * FromEuler({0, yaw, 0});
    const auto turn = [=, &monster](float progress) {
        for (std::size_t i = 0; i < beams.size(); ++i) {
            const float angle = i * spread * 2 / count + progress * seconds * turnRate;
            TraceLaser(monster, *beams[i], first * FromEuler({0, angle, 0}), LayerMask(static_cast<int>(who)));
        }
    };
    Tweens::Start(monster.gameObject)
        .Append({.change = turn, .seconds = seconds, .ease = Ease::Linear})
        .OnKill([beams] {
            for (const Ref<Line>& each : beams)
                if (each) each->gameObject.SetActive(false);
        })
        .OnKill(EndAfter(monster));
}

// A shockwave hurts everybody within its ring, as long as it grows.
void Shockwave(Monster& monster, const std::string& effect, float radius, float seconds, float growth) {
    constexpr float painted = 8;  // the effect's radius
    const auto wave = EffectPlayer::PlayByName(effect, monster.gameObject);
    const auto grow = [=, &monster, now = radius]() mutable {
        if (wave) GameUtil::ScaleEffect(*wave, now / painted);
        for (const auto& each : FoesAround(monster, now)) each->TakeHit(DamageOf(monster, HitKind::Contact));
        now += growth * DeltaTime();
    };
    EachStep(monster, seconds, grow).OnKill([wave] { GameUtil::StopEffect(wave); });
}

// Self-destruction: it counts as killed at once, but its body acts until it bursts.

using Explode = std::function<void(Vec3 place)>;

static Ref<GameObject> Warn(const Monster& monster, float seconds, float radius) {
    return EffectPlayer::WarnAt(monster.transform.Position(), seconds, radius / EffectPlayer::warningRadius);
}

static void ChaseWithFuse(Monster& monster, float seconds, float radius, const Explode& explode) {
    monster.animator->Play(States::fuse);
    monster.hitCollider->SetEnabled(true);
    if (const auto mark = Warn(monster, seconds, radius)) mark->SetParent(monster.gameObject);
    const auto chase = [&monster] {
        if (monster.HasLivingTarget()) monster.mover->Follow(monster.GetHero()->transform.Position());
    };
    EachStep(monster, seconds, chase).OnComplete([&monster, explode] {
        monster.StopActions();
        monster.animator->Play(States::idle);  // the fuse falls silent
        monster.animator->Play(States::burst);
        explode(monster.transform.Position());
    });
}

static void SwellWithFuse(Monster& monster, float seconds, float radius, const Explode& explode) {
    const float swelling = std::max(GameUtil::GetClipLength(monster.animator, States::fuse) - 0.1f, 0.0f);
    Warn(monster, seconds + swelling, radius);
    const auto swell = [&monster] {
        monster.animator->Play(States::fuse);
        monster.animator->Play(States::burst);
    };
    Tweens::Start(monster.gameObject)
        .Interval(seconds)
        .Callback(swell)
        .Interval(swelling)
        .Callback([explode, place = monster.transform.Position()] { explode(place); });
}

void SelfDestruct(Monster& monster, float fuse, float radius, const std::string& blast) {
    if (monster.extraLives > 0) return monster.EndAction();
    monster.attack.current = RoundToInt(monster.row->beamFactor * monster.attack.baseValue);
    monster.fuseBurns = true;
    monster.Die();
    monster.aiState->SetEnabled(false);
    monster.animator->Play(States::lit);
    const Explode explode = [=, &monster, damage = DamageOf(monster, HitKind::Shot)](Vec3 place) {
        if (const auto zone = DamageZone::Leave(blast, damage, place)) {
            zone->soundKind = DamageZone::SoundKind::Blast;
            zone->transform.localScale = Vec3(radius / zone->gameObject.Get<SphereCollider>()->radius);
        }
        Tweens::Start(monster.gameObject).Interval(0.5f).Callback([&monster] {
            ObjectPool::Destroy(monster.gameObject);
        });
    };
    const Clip* clip = monster.animator->FindClip(States::fuse);
    if (clip && clip->loop) ChaseWithFuse(monster, fuse, radius, explode);
    else SwellWithFuse(monster, fuse, radius, explode);
}
