#include "game/combat/hero/hero_retreat.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/names.h"
#include "game/core/effects/effect_player.h"
#include "game/core/geometry.h"

void HeroRetreat::SweepStrike(float radius, float chance) {
    if (!Service<Random>().Chance(chance)) return;
    const Vec3 middle = hero.transform.Position();
    EffectPlayer::SpawnAndPlay(Prefabs::pushWave, middle);
    const DamageInfo damage = hero.CreateDamage().Scale(ItemEffects::get_Instance().volleyBonus);
    for (const Ref<Unit>& each : hero.strikes.FindInFan(180, radius)) {
        each->TakeHit(damage);
        if (each->dead) continue;
        const Vec3 place = each->transform.Position();
        const Vec3 way = GameUtil::Direction(GameUtil::WithY(place - middle, 0));
        each->ApplyEffect({.kind = EffectKind::Pull, .value = 30, .duration = 0.5f, .point = place + 8.0f * way});
    }
}

void HeroRetreat::Backstep() {
    constexpr float way = 5;
    if (slide) return;
    const Clip* clip = hero.animator->FindClip(hero.animator->State());
    const float seconds = hero.actionInterval * (1 - clip->TimeOf(strikeCall) / clip->length);
    const Vec3 velocity = GameUtil::Forward(hero.transform) * (-way / seconds);
    hero.SetMoveIndicator(true);
    slide = Tweens::Start(hero.gameObject)
                .FixedStep()
                .Interval(seconds)
                .OnUpdate([this, velocity] {
                    if (!hero.Slide(velocity * DeltaTime())) End();
                })
                .OnKill([this] { hero.SetMoveIndicator(false); });
}

void HeroRetreat::End() {
    if (slide) slide->Kill();
}
