/*
 * Offers four abilities in two pairs, slides the panel's parts in from outside, and applies the
 * one that is picked.
 */
#include "game/ui/popups/abilities/sliding_choice_panel.h"
#include "game/combat/run/item_effects.h"
#include "game/core/sound_manager.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/names.h"

void SlidingChoicePanel::Awake() {
    BasePanel::Awake();
    // The homes are noted once, before a slide moves the parts. Their order has to match the
    // offsets in PlayEnterAnimation.
    for (const char* each : {"Head", "Left", "Right"}) {
        const auto part = content->Find(each);
        homes.emplace_back(part, part->transform.localPosition);
    }
}

void SlidingChoicePanel::OnEnter() {
    // Four ids are needed, as the indexes below aren't checked.
    choiceIds = ItemEffects::FirstElements();
    left = {AbilityCell(choiceIds[0]), AbilityCell(choiceIds[1])};
    right = {AbilityCell(choiceIds[2]), AbilityCell(choiceIds[3])};
    BasePanel::OnEnter();
}

Timeline& SlidingChoicePanel::PlayEnterAnimation() {
    constexpr float slideDuration = 0.3f;
    constexpr Vec3 from[] = {{0, 640, 0}, {-720, 0, 0}, {720, 0, 0}};
    Tweens::Kill(gameObject);
    SoundManager::PlaySound(Sounds::slide);
    content->transform.localScale = Vec3(1);
    Timeline& all = Tweens::Start(gameObject).Unscaled();
    for (std::size_t i = 0; i < homes.size(); ++i) {
        const auto& [part, home] = homes[i];
        part->transform.localPosition = home + from[i];
        const Tween slide = MoveLocalTo(part, home).In(slideDuration).With(Ease::OutBack);
        // The first slide opens a step and the others join it, so all move at once.
        i == 0 ? all.Append(slide) : all.Join(slide);
    }
    return all.Callback(PanelManager::RefreshPause);
}

void SlidingChoicePanel::OnChoose(int first, int index) {
    // The right pair starts at 2, so first 2 and index 1 give the fourth ability.
    ItemEffects::Apply(choiceIds.at(first + index));
    CloseTop();
}
