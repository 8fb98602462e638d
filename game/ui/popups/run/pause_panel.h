#pragma once

#include "game/run/heroes_and_modes.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

// Panel 4: the run stands still. It tells how the hero is and what he has gained, and has the way out of the run.
class PausePanel : public BasePanel {
public:
    int heroKind = HeroId::Lamplighter;
    std::string picture = "figures/pieces/lamplighter";  // of the hero
    int hp = 0, maxHp = 0, attack = 0;
    std::vector<RewardCell> gained;
    bool isLoud = true;  // music and sounds
    bool canShake = false, shakes = true;

    void OnEnter() override;
    void Refresh() override;

    // The buttons.
    void ToggleSound();
    void ToggleHaptics();
    void AskQuit();
};
