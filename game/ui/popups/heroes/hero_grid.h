#pragma once

#include "game/ui/popups/heroes/hero_card.h"
#include "game/ui/shows.h"

class HeroPage;

// The tab Heroes: the chosen one large, and a card for each. A tap opens his page; a locked one can also turn his card
// round and come along for one run.
class HeroGrid : public Screen {
public:
    HeroCard mainCard;            // who plays next
    std::vector<HeroCard> cards;  // in rows of three, up to those who are still being carved
    bool isCovered = false;       // by a hero's page

    void Awake() override;
    void Refresh() override;

    void OpenSelected();
    void OpenHero(int card);
    void OpenDetail(int card);
    void CloseDetail(int card);
    void OnTrialClicked(int card);

private:
    void Open(int hero);

    Ref<HeroPage> page;  // once it has been opened
};
