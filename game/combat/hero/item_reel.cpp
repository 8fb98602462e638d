#include "game/combat/hero/item_reel.h"
#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/picture/picture.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/core/effects/effect_player.h"
#include "game/core/sound_manager.h"

#include <iterator>

void ItemReel::Awake() {
    owner = gameObject.GetInParents<PlayerController>();
    animator = gameObject.GetInChildren<Animator>();
    for (std::size_t i = 0; i < slots.size(); ++i) slots[i] = gameObject.Find(std::to_string(i + 1))->Get<Sprite>();
}

int ItemReel::ItemAt(std::size_t slot) const {
    const auto& elements = owner->attacks.skillEffects;
    return std::next(elements.begin(), places.at(slot) % elements.Count())->first;
}

void ItemReel::Show() {
    SoundManager::PlaySound(Sounds::elementReel);
    gameObject.SetActive(true);
    if (owner->driver->mode == HeroDriver::Mode::Move) Step(false);
    if (owner->driver->mode == HeroDriver::Mode::Stand) ResetTimer();
}

void ItemReel::Collect() {
    const Sprite& chosen = *slots[1];
    if (const auto effect = EffectPlayer::SpawnAndPlay(Prefabs::reelPick, chosen.transform.Position()))
        effect->GetInChildren<Sprite>()->picture = chosen.picture;
    gameObject.SetActive(false);
}

void ItemReel::Update() {
    if (!owner || owner->driver->mode == HeroDriver::Mode::Attack) return;
    if (elapsed >= interval) Step(true);
    else elapsed += DeltaTime();
}

void ItemReel::LateUpdate() {
    transform.SetRotation({1, 0, 0, 0});  // whichever way the hero turns
    if (!owner || owner->attacks.skillEffects.Count() == 0) return;
    for (std::size_t i = 0; i < slots.size(); ++i) slots[i]->picture = Pictures::elements.at(ItemAt(i));
}

void ItemReel::Step(bool isSeen) {
    const std::size_t count = owner->attacks.skillEffects.Count();
    if (count == 0) return;
    const auto next = [=](std::size_t place) { return (place + 1) % count; };
    places = {places[1], places[2], next(places[2]), next(next(places[2]))};
    ResetTimer();
    if (!isSeen) return;
    animator->Play(States::reelStep);
    if (owner->HasTarget()) SoundManager::PlaySound(Sounds::reelStep);  // silent when nobody is left
}
