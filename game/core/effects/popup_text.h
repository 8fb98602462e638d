#pragma once

#include "game/core/value_bar.h"

#include <optional>

class CanvasGroup;

// One floating number or word beside a unit. It pops up, waits, fades, and returns to the pool by itself. That of a critical
// or deadly hit also shakes the camera and the player's hand.
class PopupText : public Component {
public:
    // From the prefab.
    Ref<CanvasGroup> content;  // what moves
    Ref<Text> label;
    Ref<Image> badge;  // behind critical hits

    HitDisplay display;
    int number = 0;

    void Show(ValueBar& bar, const HitDisplay& shownDisplay, int shownNumber);

    void LateUpdate() override;  // stays above its bar
    void OnDisable() override;

private:
    void Write();
    Vec2 SlotGap() const;
    Vec3 FindPlace();
    void StayOnBoard();
    void Rise(bool heavy);
    void Linger();
    void ShakeCamera() const;

    Ref<ValueBar> owner;
    std::optional<PopupSlot> chosenSlot;  // it has taken this one
};
