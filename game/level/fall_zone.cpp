#include "game/level/fall_zone.h"
#include "engine/base/rounding.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/units/names.h"
#include "game/core/sound_manager.h"
#include "game/level/names.h"
#include "game/run/board_builder.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"
#include "game/services/analytics.h"

void FallZone::OnTriggerEnter(Collider& other) {
    if (other.gameObject.tag != Tags::hero) return;
    Analytics::LogEvent("fall", LevelController::get_Instance().NameOfRoom());
    Hero().TakeHit({.amount = RoundToInt(0.3f * Hero().maxHp)});
    SwallowHero();
}

// Where he has come from, he lands again. The player may still steer ahead: so for a moment nothing hurts him.
void FallZone::SwallowHero() {
    PlayerController& hero = Hero();
    const Vec3 ground = BoardBuilder::get_Instance().FirmGroundBy(hero.transform.Position());
    if (hero.dead) return hero.transform.SetPosition(ground);
    hero.EndAction();
    hero.StopMoving();
    hero.animator->Play(States::idle);
    hero.driver->SetMode(HeroDriver::Mode::Stand);  // or he would leap out of the fall
    hero.driver->Hold(HeroDriver::Holder::Fall);
    hero.hitCollider->SetEnabled(false);
    const Ref<GameObject> body = hero.gameObject;
    Tweens::Start(body)
        .FixedStep()
        .Append(MoveTo(body, transform.Position()).In(0.3f))
        .Join(ScaleTo(body, 0.1f).In(0.3f).With(Ease::InQuad))
        .OnKill([self = Ref(hero), ground] {
            if (!self) return;  // the run has ended meanwhile
            self->transform.SetPosition(ground);
            self->transform.localScale = {1, 1, 1};
            self->hitCollider->SetEnabled(!self->dead);
            self->driver->Release(HeroDriver::Holder::Fall);
            self->ApplyEffect({.kind = EffectKind::Invulnerable, .duration = 1});
            SoundManager::PlaySound(Sounds::arrival);
        });
}
