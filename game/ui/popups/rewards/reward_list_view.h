#pragma once

#include "game/ui/popups/rewards/reward_panels.h"

// Panel 30: a chest opens, its rewards come out one by one, and stand together at the end. They belong to the player
// already, so closing it at any time loses nothing.
class RewardListView : public RewardPanel {
public:
    enum class Phase { Closed, Open, Revealing, Summary };

    std::vector<std::string> chests;  // by style
    int style = 0;                    // 0 oak, 1 plum, 2 royal, 3 ten royal ones
    std::string chest;
    Phase phase = Phase::Closed;
    RewardCell shown;  // the latest reward
    int revealed = 0, left = 0;
    bool canGoOn = false;  // a tap counts at once

    void Build(const Rewards& given, int newStyle);
    void ShowNext();  // a tap

    void OnEnter() override;
    void OnExit() override;
    void Refresh() override;

    // The clips call these.
    void ApplyOpenedBackground();
    void Reveal();
    void OnRevealFinished();

private:
    bool wantsNext = false;  // there was a tap while one came out

    void PlaySummary();
};

void ShowChest(const Rewards& given, int chest);  // a ChestRow; 0: they came without one
