#pragma once

#include "game/ui/popups/heroes/hero_card.h"
#include "game/ui/shows.h"

// Who the chosen hero is and what he can do, in front of the battle page. It leaves into the Play button. Its numbers are
// his own: without gear and training.
class HeroInfoPopup : public Screen {
public:
    int heroId = HeroId::Squire;
    HeroCard hero;
    std::string name;
    int health = 0, attack = 0;
    std::vector<UnlockCell> unlocks;
    bool hasAll = false;  // all `unlocks` are his
    Ref<GameObject> flyTarget;

    void Show();  // for the chosen hero
    void OnSelectClicked();
    void OnCloseClicked();

    void OnEnable() override;
    void Update() override;

private:
    void FlyAway(std::function<void()> then);
};
