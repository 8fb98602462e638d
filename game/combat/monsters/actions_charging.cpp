#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/combat/monsters/monster_steps.h"
#include "game/combat/monsters/mover.h"
#include "game/combat/units/action_text.h"
#include "game/combat/units/names.h"
#include "game/core/effects/effect_player.h"
#include "game/core/effects/effects.h"
#include "game/core/geometry.h"
#include "game/core/sound_manager.h"
#include "game/run/board_builder.h"
#include "game/run/names.h"

#include <fmt/format.h>
#include <glm/geometric.hpp>

void ChargeForward(Monster& monster) {
    monster.EndMovement("action");
    monster.tweens["action"] = EachStep(monster, 50, [&monster] { monster.mover->Drive(); });
}

void DashAtHero(Monster& monster, float seconds) {
    if (!monster.GetHero()) return;
    const float way = glm::distance(monster.transform.Position(), monster.GetHero()->transform.Position());
    EachStep(monster, seconds, [&monster, speed = way / seconds] { Drive(monster, speed); });
}

static bool IsWallAhead(const Monster& monster, Vec3 direction, float distance) {
    const CapsuleCollider& capsule = *monster.gameObject.Get<CapsuleCollider>();
    const Vec3 from = monster.transform.Position() + capsule.center;
    return Physics::Raycast(from, direction, capsule.radius + distance, LayerMask(Layers::wall)).has_value();
}

void DashReflect(Monster& monster, float speed, Repeats bounces, int mask) {
    struct Leg {
        Vec3 direction;
        float seconds;
    };
    std::vector<Leg> legs;
    const float radius = 0.45f * monster.anchors.size;  // a little slimmer, so that it can ride along a wall
    Vec3 place = GameUtil::WithY(monster.transform.Position(), 0.5f), ahead = GameUtil::Forward(monster.transform);
    for (int i = 0; i <= bounces; ++i) {
        const auto hit = Physics::SphereCast(place, radius, ahead, 100, mask);
        if (!hit) return monster.EndAction();
        legs.push_back({ahead, hit->distance / speed});
        place += ahead * hit->distance + hit->normal * 0.01f;
        ahead = glm::reflect(ahead, hit->normal);
    }
    monster.skill.isDashing = monster.skill.noRecoil = true;
    Timeline& dash = Tweens::Start(monster.gameObject);
    dash.FixedStep().OnUpdate([&monster, speed] { Drive(monster, speed); });
    for (const Leg& leg : legs) {
        dash.Callback([&monster, leg] { monster.transform.SetRotation(GameUtil::LookRotation(leg.direction)); });
        dash.Interval(leg.seconds).Callback([] { SoundManager::PlaySound(Sounds::bump); });
    }
    dash.Callback([&monster] { monster.EndAction(); });
    monster.tweens["dash"] = dash;
}

// First to the middle of the board, then back and forth between what stands in the way.
void ChargeLane(Monster& monster, float speed, float seconds) {
    const Vec3 middle = BoardBuilder::get_Instance().CenterPosition();
    const Vec3 lane{0, 0, monster.transform.Position().z > middle.z ? -1 : 1};
    const auto step = [&monster, speed, middle, direction = lane, hasArrived = false]() mutable {
        if (!hasArrived) {
            const Vec3 way = middle - monster.transform.Position();
            hasArrived = glm::length(way) < 0.5f;
            if (hasArrived) monster.transform.SetPosition(middle);
            else return Push(monster, GameUtil::Direction(way) * speed);
        }
        for (const Vec3 end : {Vec3(0, 0, 1), Vec3(0, 0, -1)})
            if (IsWallAhead(monster, end, 6)) direction = -end;
        Push(monster, direction * speed);
    };
    WithoutPushes(monster, EachStep(monster, seconds, step));
}

static void LeaveByCorner(Monster& monster, float speed) {
    const Vec3 exit = BoardBuilder::get_Instance().EdgePosition(3);
    const float seconds = glm::distance(exit, monster.transform.Position()) / speed;
    Timeline& way = Tweens::Start(monster.gameObject);
    way.FixedStep().Append(MoveTo(monster.gameObject, exit).In(seconds).With(Ease::Linear));
    WithoutPushes(monster, way).OnKill(EndAfter(monster));
}

// The monster keeps every wall on one side, and counts a lap whenever it passes the far right corner.
void LapRun(Monster& monster, float speed, int laps) {
    const Vec3 corner = BoardBuilder::get_Instance().EdgePosition(2);
    const auto run = std::make_shared<Ref<Timeline>>();
    const auto step = [=, &monster, passed = 0, lastTime = 0.0]() mutable {
        const bool isThere = glm::distance(monster.transform.Position(), corner) < 7;
        if (isThere && GameTime() - lastTime > 1) {
            if (passed++ >= laps) {
                (*run)->Kill();
                return LeaveByCorner(monster, speed);
            }
            lastTime = GameTime();
        }
        Vec3 way{0, 0, 0};
        for (const float angle : {0, 90, 180, 270})
            if (IsWallAhead(monster, FromEuler({0, angle, 0}) * Vec3(0, 0, 1), 3.5f))
                way += FromEuler({0, angle - 90, 0}) * Vec3(0, 0, 1);
        Push(monster, (way == Vec3(0) ? Vec3(1, 0, 0) : way) * speed);
    };
    *run = WithoutPushes(monster, EachStep(monster, forEver, step));
}

void SetDashState(Monster& monster, bool on) {
    monster.EndDash();
    if (!on) return;
    monster.skill.isDashing = true;
    monster.dashAura =
        EffectPlayer::PlayByName(monster.IsBoss() ? Prefabs::bossCharge : Prefabs::charge, monster.gameObject);
}

// Runs on; then comes an action, also when it is cut short.
void Channel(Monster& monster, float speed, float seconds, const std::string& action, const std::string& argument) {
    monster.StopActions();
    SetDashState(monster, true);
    Timeline& run = EachStep(monster, seconds, [&monster, speed] { Drive(monster, speed); });
    run.OnComplete([&monster] { monster.EndAction(); });
    run.OnKill([=, self = Ref(monster)] {
        if (!self) return;
        if (!CallAction(*self, action, argument)) self->lastActionTime = GameTime();
    });
    monster.tweens["dash"] = run;
}

static void RunDown(Monster& monster, Unit& foe) {
    if (foe.TakeHit(DamageOf(monster, HitKind::Contact)) <= 0 || foe.dead) return;
    const Vec3 place = foe.transform.Position(), away = GameUtil::Direction(place - monster.transform.Position());
    foe.ApplyEffect({.kind = EffectKind::Pull, .value = 40, .duration = 0.5f, .point = place + 8.0f * away});
}

void Charge(Monster& monster, float seconds, float reach, float speed, bool hurts) {
    const auto aura = EffectPlayer::PlayByName(Prefabs::rush, monster.gameObject);
    if (aura) monster.PlaceEffectAtAnchor(*aura, Anchor::Center, 5.5f);
    monster.animator->SetBool(Parameters::charging, true);
    Timeline& run = EachStep(monster, seconds, [=, &monster] {
        if (monster.GetHero()) monster.FaceHero();
        Drive(monster, speed);
        if (!hurts) return;
        for (const auto& each : FoesAround(monster, reach)) RunDown(monster, *each);
    });
    run.OnComplete([&monster] {
        monster.StopActions();
        monster.EndAction();
    });
    run.OnKill([aura, animator = monster.animator] {
        GameUtil::StopEffect(aura);
        if (animator) animator->SetBool(Parameters::charging, false);
    });
    monster.tweens["dash"] = run;
}

void Strafe(Monster& monster, float seconds, float speed) {
    const float side = Service<Random>().Chance(0.5f) ? speed : -speed;
    EachStep(monster, seconds, [=, &monster] {
        Push(monster, GameUtil::Right(monster.transform) * side);
        if (monster.GetHero()) monster.FaceHero();
    });
}

void Shove(Monster& monster, float reach) {
    for (const auto& each : FoesAround(monster, reach, 135)) {
        Unit& foe = *each;
        const Vec3 away = GameUtil::Direction(foe.transform.Position() - monster.transform.Position());
        foe.EndMovement("push");
        foe.tweens["push"] = Tweens::Start(foe.gameObject).FixedStep().Interval(0.15f).OnUpdate([&foe, away] {
            Push(foe, GameUtil::WithY(away, 0) * 20.0f);
        });
    }
}

// So near that it touches him, unless he leaves, or stands where it can't.
static Vec3 PlaceBesideHero(const Monster& monster) {
    const Vec3 hero = monster.GetHero()->transform.Position();
    const Vec3 place = hero + GameUtil::Direction(monster.transform.Position() - hero) * (monster.Reach() - 0.1f);
    const bool canStand =
        monster.Class() == MonsterClass::Flyer || !BoardBuilder::IsBlockedAt(BoardBuilder::WorldToCell(place));
    return canStand ? place : BoardBuilder::get_Instance().FirmGroundBy(place);
}

void Leap(Monster& monster, float seconds, int attack, bool anywhere) {
    if (!anywhere && !monster.GetHero()) return;
    const Vec3 target = anywhere ? monster.PickMovePoint() : PlaceBesideHero(monster);
    if (seconds > 0) {
        const std::string clip = fmt::format(States::attack, attack);
        if (GameUtil::GetClipLength(monster.animator, clip) == 0) return;
        monster.PlayClip(clip, seconds);
    }
    EffectPlayer::WarnAt(target, seconds, std::max(1.0f, monster.anchors.size / 2));
    GameUtil::LookAt(monster.transform, target);
    monster.hitCollider->SetEnabled(false);
    Timeline& leap = Tweens::Start(monster.gameObject);
    leap.FixedStep().Append(MoveTo(monster.gameObject, target).In(seconds)).Callback([boss = monster.IsBoss()] {
        SoundManager::PlaySound(boss ? Sounds::bossLanding : Sounds::landing);
    });
    leap.OnKill([self = Ref(monster)] {
        if (self) self->hitCollider->SetEnabled(!self->dead);
    });
    monster.tweens["action"] = leap;
}
