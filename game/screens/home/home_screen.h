#pragma once

#include "game/save/saved_value.h"
#include "game/screens/home/home_tab_button.h"
#include "game/ui/shows.h"

// Where the player is between two runs: five pages side by side, the tabs that lead to them, and what he has.
class HomeScreen : public Screen {
public:
    int page = HomePage::Battle;
    bool barsHidden = false;  // while a full view wants their place
    int levelRewards = 0;     // that wait
    std::vector<HomeTabButton> tabs = std::vector<HomeTabButton>(5);

    void SelectPage(int wanted) { page = wanted; }  // a HomePage
    void OpenShop(const std::string& shelf);
    void OpenCounterPanel();  // knows today's refills, so it waits for the time
    void RefreshFeatureBadge();
    void EndUnlock() { upgradesShown = true; }
    bool IsCovered() const;      // by a panel, or a view that fills the screen
    bool IsLockOpening() const;  // or about to, before the player's eyes

    void Awake() override;
    void Update() override;
    void Refresh() override;

private:
    void Rest();
    void LookAtTabs();
    void LookAtLock();
    bool IsBusy() const;
    void StayOutside(int before);

    int fullViews = 0;  // one may open another
    int shownPage = -1;
    bool rests = false;
    bool languageIsNew = false;                      // the player is shown that he can change it
    SavedValue<bool> upgradesShown{"skills_shown"};  // the player has seen that their tab is open
    double nextLook = 0, nextNews = 0;               // at what may change with time
};
