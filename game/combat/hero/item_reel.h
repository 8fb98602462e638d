#pragma once

#include "engine/scene/component.h"

#include <array>

class Animator;
class PlayerController;
class Sprite;

// Rolls the run's elements over hero 4's head while he walks or rests. His next special attack brings the one in its
// middle, so he waits for the right star.
class ItemReel : public Component {
public:
    float interval = 0.5f;  // seconds between two steps

    int GetSelectedItem() const { return ItemAt(1); }
    void Show();
    void Collect();  // the chosen one flies up, and the reel is gone
    void ResetTimer() { elapsed = 0; }

    void Awake() override;
    void Update() override;
    void LateUpdate() override;

private:
    int ItemAt(std::size_t slot) const;
    void Step(bool isSeen);

    Ref<PlayerController> owner;
    Ref<Animator> animator;
    std::array<Ref<Sprite>, 4> slots;     // from left to right
    std::array<std::size_t, 4> places{};  // among his elements, of what stands in each slot
    float elapsed = 0;
};
