#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

#include <optional>

// Panel 3: one card out of three. After each level-up it offers abilities, and in endless play now and then skills. It
// stays until nothing is left to choose.
class SkillChoicePanel : public BasePanel {
public:
    enum class Kind { Ability = 2, Skill };
    enum class Occasion { LevelUp = 1, RunStart, LastLevel, BlankCard, Boss };  // each has its title

    Kind kind = Kind::Ability;
    Occasion occasion = Occasion::LevelUp;
    int nextLevel = 1;
    std::string hero;  // his figure
    std::vector<RewardCell> cards;
    std::vector<RewardCell> owned;  // shown in endless play
    bool canChoose = false;         // all cards have landed
    bool canRedraw = false;         // two of the cards are alike

    static void OpenIfDue();

    // The buttons.
    void OnChoicePicked(int index);
    void OnRedrawClick();

    void Animate() override;
    void OnExit() override;

private:
    struct Choice {
        Kind kind;
        Occasion occasion;
    };
    static std::optional<Choice> FindDue();   // none: the hero has chosen all that he could
    static std::optional<Choice> FindNext();  // the same, after those that need no question
    static void DrawCards(const Choice& due, bool unique);
    static void CountAsMade(const Choice& choice);
    void Build(bool unique = false);
    void Deal();
    void SetupOwnedStrip();

    bool isNew = false;  // not yet dealt
};
