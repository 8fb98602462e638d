#pragma once

#include "game/progress/shop/price.h"
#include "game/ui/popups/heroes/hero_card.h"
#include "game/ui/shows.h"

class UpgradePanel;

// One of the three numbers with which a hero begins his runs.
struct HeroValue {
    std::string icon, color;
    int value = 0;
    int gain = 0;  // by the next training, while the player thinks of it
};

// The page of a hero covers the home screen: what he wears, what he can do, and his training. Gear and training stand
// on his board; his abilities have a sheet of their own, which is all that there is to see of one who isn't here yet.
class HeroPage : public Screen {
public:
    enum class Tab { Gear = 1, Abilities, Training };

    Tab currentTab = Tab::Gear;
    bool hasTabs = false;  // all three
    int currentHero = HeroId::Squire;
    HeroCard hero;
    std::string name, picture;
    bool isHappy = false;
    bool hasPrevious = false, hasNext = false;
    bool canPlay = false, canInvite = false;
    bool isChosen = false;  // he plays next anyway
    Price invitePrice;
    std::vector<HeroValue> values;
    RewardCell special;  // his special skill, once he has it
    bool hasSpecial = false;

    std::vector<UnlockCell> unlocks;
    bool hasNewUnlock = false;

    int trainingLevel = 0;
    Price trainingPrice;
    bool canTrain = false, isFullyTrained = false;
    bool hasUpgrades = false, canUpgradeAll = false;  // the upgrades for all heroes are open; there is one to buy
    Ref<UpgradePanel> upgrades;
    bool showsUpgrades = false;                     // in place of the page
    bool gearBadge = false, trainingBadge = false;  // there is something to do on these tabs

    void Open(int whom);
    void Leave();                                 // back to the cards
    bool HidesMenu() const { return hidesMenu; }  // until it flies away

    void PrevHero() { Step(-1); }
    void NextHero() { Step(1); }
    void Upgrade();  // one level of training
    void UnlockHero();
    void SelectHero();  // he plays next
    void ShowStatsPanel();
    void ShowUpgrades();

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void Refresh() override;

private:
    void ShowHero();
    void Step(int way);
    void HideMenu(bool hide);
    void RefreshTabs(bool select);
    void SetTab(Tab tab, bool animate);
    void RefreshValues();
    void RefreshTraining();
    void Rejoice(float seconds, std::function<void()> then);

    std::vector<int> ownedHeroes;
    Tab shownTab = Tab::Gear;
    bool hidesMenu = false;
    bool canImproveGear = false;  // what he wears, or could
};
