#pragma once

#include "game/data/player/smooth_value.h"
#include "game/ui/popups/rewards/reward_cells.h"
#include "game/ui/shows.h"

#include <deque>

class Slider;
class Text;

// What stands over a room while the hero fights: health, the room, coins, and below them the hero's experience, or the
// health of the bosses; what is at work in this run, and what is new. It only looks at the game; combat tells when it is
// worth another look.
class BattleHud : public Screen {
public:
    Ref<Slider> healthBar, roomBar;
    Ref<Text> healthText, roomText, coinText, levelText;
    Ref<Slider> expBar;
    Ref<GameObject> bossGroup;  // takes the place of expBar
    Ref<Slider> bossBar, bossTrailBar;
    Ref<GameObject> statuses;  // icons of what the hero has
    Ref<GameObject> notice;

    std::vector<RewardCell> modifiers;  // of the room
    std::string noticeTitle, noticeText;
    std::string bossPicture;  // by its mode
    bool isOnBrightFloor = false;
    bool showsRoom = true;  // not in an introduction: the first chapter would seem to begin twice

    void OnPausePressed();  // the button, and Escape, which also ends it; a lost focus does the same
    void ShowBossBar(int fullHealth);
    void ShowExpBar();
    void QueueNotice(const std::string& title, const std::string& text);  // one is shown after the other

    void Awake() override;
    void Start() override;
    void Update() override;
    void Refresh() override;

private:
    void RefreshExperience();
    void RefreshBossBar();
    void ShowHealth();
    void ShowRoom();
    void ShowCoins();
    void ShowStatuses();
    void ShowNotice();

    bool isPauseDue = false;  // the player has turned to another window
    int shownCoins = 0;       // runs after the hero's, coin by coin
    int shownRoom = -1;
    SmoothValue power{-8, 0.002};  // of the hero, with the part of the next one that his experience makes up
    std::vector<int> shownModifiers;
    std::deque<std::pair<std::string, std::string>> notices;  // that wait
};
