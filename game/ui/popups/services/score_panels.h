#pragma once

#include "framework/brindlekit.h"
#include "game/ui/base_panel.h"

struct ScoreLine {
    std::string name;  // of the board
    std::int64_t score = 0;
};

// Panel 67: the player's best scores of today, of this week, or ever.
class ScoresPanel : public BasePanel {
public:
    int period = 2;                // 0: today, 1: this week
    std::vector<ScoreLine> lines;  // where there is a score

    void Show(std::vector<Brindlekit::Board> all, int firstPeriod);
    void Refresh() override;

private:
    std::vector<Brindlekit::Board> boards;
    int shownPeriod = -1;
};

struct AwardLine {
    std::string name, about;
    bool isWon = false;
};

// Panel 69: what can be achieved on the player's account, beginning with what he has.
class AwardsPanel : public BasePanel {
public:
    std::vector<AwardLine> awards;

    void Show(const std::vector<std::string>& achieved);
};
