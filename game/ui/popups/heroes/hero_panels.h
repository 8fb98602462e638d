#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/heroes/hero_card.h"

// Panel 36: the chosen hero has risen since the player last saw his level. Opening it is enough to have seen it.
class HeroLevelUpPanel : public BasePanel {
public:
    std::string name, picture;
    int fromLevel = 1, toLevel = 1;
    std::vector<UnlockCell> unlocks;  // gained on the way

    void OnEnter() override;
    void Show(int hero, int from, int to);
};

// One of those who want to go first.
struct HeroOptionView {
    int heroId = HeroId::Squire;
    std::string picture;
    bool isSelected = false;
};

// Panel 15: a new player chooses his first hero, and starts with him.
class FirstHeroPanel : public BasePanel {
public:
    std::vector<HeroOptionView> options;
    bool canStart = false;

    void OnEnter() override;
    void SelectOption(int option);
    void StartRun(bool playSound);
    void SelectDefaultAndStart();
};

// One of twelve numbers that matter less often. Its label is the text total_KIND.
struct EquipStatLine {
    int kind = 0;
    std::string value;

    void Show(int newKind, int hero);
};

// Panel 57: those twelve, with all that the hero wears.
class HeroStatsPanel : public BasePanel {
public:
    std::vector<EquipStatLine> rows;

    void OnEnter() override;  // for the chosen hero
    void Show(int hero);
};
