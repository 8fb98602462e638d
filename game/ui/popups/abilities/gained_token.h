#pragma once

#include "engine/scene/component.h"
#include "game/ui/popups/rewards/reward_cells.h"

// Rises from the hero when he gains an ability or skill, whatever it is.
class GainedToken : public Component {
public:
    static void Show(const RewardCell& gained);

private:
    void Rise(const RewardCell& gained);
};

// Draws the eye to a button: a ring that grows and fades, again and again.
class PulseRing : public Component {
public:
    float period = 1;  // seconds in which nothing is seen

    void OnEnable() override;
    void OnDisable() override;
};
