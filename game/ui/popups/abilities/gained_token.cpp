/*
 * Plays two small effects with tweens: a pooled token that pops up at the hero, rises and fades,
 * and a ring that pulses for as long as its object is enabled.
 */
#include "game/ui/popups/abilities/gained_token.h"
#include "engine/motion/tweens.h"
#include "engine/ui/ui.h"
#include "game/combat/hero/player_controller.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"
#include "game/run/game_root.h"
#include "game/ui/popups/abilities/names.h"

void GainedToken::Show(const RewardCell& gained) {
    if (!GameRoot::get_Instance().hero) return;
    if (const auto token = ObjectPool::Spawn(Prefabs::gainedToken, Hero().gameObject, {0, 3, 0}))
        token->Get<GainedToken>()->Rise(gained);
}

void GainedToken::Rise(const RewardCell& gained) {
    const Ref<GameObject> token = gameObject.Find("Token");
    token->Get<Image>()->sprite = gained.ground;
    token->Find("Icon")->Get<Image>()->sprite = gained.picture;
    // A token from the pool still has the values that its last flight left: transparent and 90 up.
    // So all three are set anew before the 1.4 seconds start.
    const Ref<CanvasGroup> group = token->Get<CanvasGroup>();
    group->alpha = 1;
    token->transform.localPosition = Vec3(0);
    token->transform.localScale = Vec3(0);
    SoundManager::PlaySound(Sounds::gain);
    Tweens::Start(this)
        .Append(ScaleTo(token, 1).In(0.25f).With(Ease::OutBack))
        .Append(MoveLocalYTo(token, 90).In(0.9f).With(Ease::OutQuad))
        .Append(FadeTo(group, 0).In(0.25f))
        .Callback([this] { ObjectPool::Recycle(gameObject); });
}

void PulseRing::OnEnable() {
    const Ref<Graphic> ring = gameObject.Get<Graphic>();
    transform.localScale = Vec3(0);
    Tweens::Start(this)
        .Unscaled()
        .Interval(period)
        .Append(ScaleTo(gameObject, 1).In(0.3f))
        .Append(FadeTo(ring, 0).In(0.2f))
        .Callback([this, ring] {
            // The scale goes back to 0 before the ring turns opaque again, so it stays unseen
            // until the next round. With a period of 1, a round takes 1.5 seconds.
            transform.localScale = Vec3(0);
            ring->color.alpha = 255;
        })
        .Loops(-1);
}

// The loop never ends by itself.
void PulseRing::OnDisable() { Tweens::Kill(this); }
