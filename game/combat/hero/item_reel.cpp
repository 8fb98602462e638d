#include "game/combat/hero/item_reel.h"
#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/picture/picture.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/core/effects/effect_player.h"
#include "game/core/sound_manager.h"

#include <algorithm>

void ItemReel::Awake() {
    owner = gameObject.GetInParents<PlayerController>();
    animator = gameObject.GetInChildren<Animator>();
    for (std::size_t i = 0; i < slots.size(); ++i) slots[i] = gameObject.Find(std::to_string(i + 1))->Get<Sprite>();
}

void ItemReel::AddItem(int id) {
    if (items.empty()) places = {};
    if (std::ranges::count(items, id) == 0) items.push_back(id);
    if (IsActive()) Refresh();
}

void ItemReel::Show() {
    SoundManager::PlaySound(Sounds::elementReel);
    gameObject.SetActive(true);
    if (owner->driver->mode == HeroDriver::Mode::Move) Step(false);
    if (owner->driver->mode == HeroDriver::Mode::Stand) ResetTimer();
    Refresh();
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

void ItemReel::LateUpdate() { transform.SetRotation({1, 0, 0, 0}); }  // whichever way the hero turns

void ItemReel::Step(bool isSeen) {
    if (items.empty()) return;
    const auto next = [this](std::size_t place) { return (place + 1) % items.size(); };
    places = {places[1], places[2], next(places[2]), next(next(places[2]))};
    ResetTimer();
    Refresh();
    if (!isSeen) return;
    animator->Play(States::reelStep);
    if (owner->HasTarget()) SoundManager::PlaySound(Sounds::reelStep);  // silent when nobody is left
}

void ItemReel::Refresh() {
    for (std::size_t i = 0; i < slots.size(); ++i)
        if (!items.empty()) slots[i]->picture = Pictures::elements.at(ItemAt(i));
}
