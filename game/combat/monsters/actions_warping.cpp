#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/combat/monsters/monster_steps.h"
#include "game/combat/monsters/mover.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/effects/camera_shake.h"
#include "game/core/effects/effect_player.h"
#include "game/core/names.h"
#include "game/core/object_pool.h"
#include "game/framework/event_bus.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"

constexpr float warningTime = 0.5f;  // seconds that the floor tells before somebody appears

static void WarpTo(Monster& monster, Vec3 place) {
    monster.StopActions();
    monster.mover->Warp(place);
}

void WarpToCenter(Monster& monster) { WarpTo(monster, BoardBuilder::get_Instance().CenterPosition()); }

void DelayedWarp(Monster& monster, float seconds) {
    const Vec3 target = monster.PickMovePoint();
    if (seconds <= 0) return WarpTo(monster, target);
    EffectPlayer::WarnAt(target, seconds);
    Tweens::Start(monster.gameObject).Interval(seconds).Callback([=, &monster] { WarpTo(monster, target); });
}

static Vec3 ChooseArrival(Monster& monster, bool toEdge, bool ontoHero) {
    const BoardBuilder& board = BoardBuilder::get_Instance();
    double& lastTime = EntityList::get_Instance().lastHeroWarpTime;
    if (toEdge) {
        const int side = monster.edgeSide;
        monster.edgeSide = side % 4 + 1;
        return board.EdgePosition(side);
    }
    if (ontoHero && monster.GetHero() && GameTime() - lastTime > 1)
        if (const auto cell = board.CellAt(monster.GetHero()->transform.Position())) {
            lastTime = GameTime();
            return BoardBuilder::CellToWorld(*cell);
        }
    return monster.PickMovePoint();
}

void Monster::AppearAfter(float seconds, const std::string& clip) {
    const Vec3 place = transform.Position();
    gameObject.SetActive(false);
    Tweens::Start(gameObject)
        .Interval(std::max(seconds - warningTime, 0.0f))
        .Callback([place] { EffectPlayer::WarnAt(place, warningTime + 0.3f); })
        .Interval(std::min(seconds, warningTime))
        .OnKill([clip, self = Ref(*this)] {
            if (!self) return;
            self->gameObject.SetActive(true);
            if (self->dead) return;
            if (self->GetHero()) self->FaceHero();
            self->animator->Play(clip);
            if (clip != States::arrive) EffectPlayer::PlayIfRegistered(UnitEffectKind::Appear, self->gameObject);
        });
}

void Monster::LandAsBoss() {
    EffectPlayer::SpawnAndPlay(Effects::bossEntrance, transform.Position());
    GameRoot::get_Instance().camera->Shake(1);
    EventBus::Send(Events::bossHealth);
}

void Teleport(Monster& monster, float seconds, const std::string& arrivalClip, bool toEdge, bool ontoHero) {
    EffectPlayer::PlayAtPosition(UnitEffectKind::Appear, monster.transform.Position());  // as where it arrives
    WarpTo(monster, ChooseArrival(monster, toEdge, ontoHero));
    monster.AppearAfter(seconds, arrivalClip);
}

void Burrow(Monster& monster, float seconds, float speed, const std::string& clip, float awaySeconds,
            const std::string& arrivalClip) {
    monster.hitCollider->SetEnabled(false);
    monster.hpBar->gameObject.SetActive(false);
    monster.PlayClip(clip, seconds);
    const auto sink = [&monster, speed] { monster.body->transform.localPosition.y += speed * DeltaTime(); };
    Timeline& dig = EachStep(monster, seconds, sink);
    dig.OnComplete([=, &monster] { Teleport(monster, awaySeconds, arrivalClip, false, false); });
    dig.OnKill([self = Ref(monster)] {
        if (!self) return;
        self->body->transform.localPosition = {0, 0, 0};
        self->hpBar->gameObject.SetActive(!self->dead);
        self->hitCollider->SetEnabled(!self->dead);
    });
}

void DestroySoon(Monster& monster) {
    Tweens::Start(monster.gameObject).Interval(0.3f).Callback([&monster] { ObjectPool::Destroy(monster.gameObject); });
}

void DestroySelf(Monster& monster) { ObjectPool::Destroy(monster.gameObject); }
