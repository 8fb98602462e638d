#pragma once

#include "game/progress/shop/price.h"
#include "game/ui/popups/run/event_panel.h"

// Panel 10: the stranger's goods, any number of them. Skills and abilities cost maximum health; gear and what raises it,
// gems.
class DropChoicePanel : public EventPanel {
public:
    struct Slot {
        RewardCell cell;
        bool isChosen = false;
        LevelDrop drop = {};
        int price = 0;
    };
    std::vector<Slot> slots;
    bool isForGems = false;
    bool hasChosen = false;
    std::string about;  // what he has just ticked does
    // What the chosen ones cost together.
    int health = 0;
    Price gems;

    void Refresh() override;
    void ToggleSlot(int slot);
    void Confirm();

private:
    std::vector<LevelDrop> Draw() override;
    void Offer() override;
    static int PriceOf(const LevelDrop& drop);
    int TotalPrice() const;
};
