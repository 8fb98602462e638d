#pragma once

#include "engine/scene/component.h"

class Slider;
class Text;

// What stands over a room while the hero fights: health, the room, coins, and below them the hero's experience, or the
// health of the bosses. It only looks at the game; combat tells when it is worth another look.
class BattleHud : public Component {
public:
    Ref<Slider> healthBar, roomBar;
    Ref<Text> healthText, roomText, coinText, levelText;
    Ref<Slider> expBar;
    Ref<GameObject> bossGroup;  // takes the place of expBar
    Ref<Slider> bossBar, bossTrailBar;

    void ShowBossBar(int fullHealth);
    void ShowExpBar();

    void Awake() override;
    void Start() override;
    void Update() override;

private:
    void RefreshExperience();
    void RefreshBoss();
    void ShowHealth();
    void ShowRoom();
    void ShowCoins();

    int shownCoins = 0;  // runs after the hero's, coin by coin
    int shownRoom = -1;
};
