#pragma once

#include "game/progress/shop/notice_list.h"
#include "game/progress/shop/price.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

// A page of panel 62: what a notice says, what it brings and what that costs.
struct ShopCatalog {
    ActivityRecord notice;
    std::string tab, title, text, note;
    std::vector<RewardCell> rewards;
    int gems = 0;  // 0: it is a gift
    Price price = {};
    bool isNew = false;
    bool isOver = false;  // its time is over

    static ShopCatalog Of(const ActivityRecord& notice);
};

// Panel 62: the notices for this player, one page each. What he does meanwhile takes none of them away: he may need more
// gems for one.
class NoticePagesPanel : public BasePanel {
public:
    std::vector<ShopCatalog> pages;
    int currentPage = 0;

    void Buy(int page);

    void Awake() override;
    void OnEnter() override;
    void Refresh() override;

private:
    int lookedAt = -1;  // the page that was reported last
};
