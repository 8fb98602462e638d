#pragma once

#include "engine/base/random.h"
#include "game/ui/popups/rewards/reward_cells.h"
#include "game/ui/shows.h"

// Pictures that run past a window, too fast for the eye, until one of them stays. prefabs/ui/upgrades/reel.json shows
// the three that are in sight.
class RewardReel : public Screen {
public:
    float spacing = 116;               // from one picture to the next
    float speed = 4000;                // units a second
    std::vector<RewardCell> pictures;  // from the top; the middle one stands in the window
    std::string name;                  // of the picture in the window, or of any while it rolls
    bool hasResult = false;            // it stands, and there is more to tell of that picture

    // Both roll for so many seconds; a new roll takes the place of a running one.
    void RollTo(const RewardCell& result, std::vector<RewardCell> others, float seconds);
    void RollToId(int ability, float seconds);  // among all abilities
    void OnResultClick();                       // describes it

    void Awake() override;
    void Update() override;
    void Animate() override;

private:
    void Stop();

    std::vector<RewardCell> choices;
    RewardCell result;
    bool tells = false;
    bool rolling = false;
    float way = 0;  // of the pictures, down from their places
    float sinceTick = 0;
    Random blur{1};  // leaves the game's chance alone
};
