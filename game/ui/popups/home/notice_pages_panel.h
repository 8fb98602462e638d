#pragma once

#include "game/progress/shop/price.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

struct ActivityRecord;

// A page of panel 62: what a notice says, what it brings and what that costs.
struct ShopCatalog {
    std::string id;
    std::string tab, title, text, note;
    std::vector<RewardCell> rewards;
    int gems = 0;  // 0: it is a gift
    Price price;
    bool isNew = false;

    void Build(const ActivityRecord& notice);
};

// Panel 62: the notices for this player, one page each.
class NoticePagesPanel : public BasePanel {
public:
    std::vector<ShopCatalog> pages;
    int currentPage = 0;

    void Show();
    void Buy(int page);

    void Awake() override;
    void OnEnter() override;
    void Refresh() override;

private:
    void BuildPages();

    int lookedAt = -1;  // the page that was reported last
};
