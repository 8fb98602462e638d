#pragma once

#include "engine/base/random.h"
#include "game/progress/gathering.h"
#include "game/progress/shop/price.h"
#include "game/ui/base_panel.h"

// A place where somebody gathers, as its row shows it.
struct TimedSlotView {
    enum State { Locked, Idle, Running, Ready };
    struct Find {
        std::string picture;
        int least = 0;  // 0: only perhaps
    };

    int place = 0;  // its chapter
    std::string name = {};
    State state = Locked;
    int left = 0, most = 0;  // times that somebody may still go there today
    bool canSend = false;
    int duration = 0, secondsLeft = 0;
    float progress = 0;
    int tip = 1;  // what he is doing there; 0: the game doesn't know the time yet, so he has to wait
    int hero = 0;
    int bestRoom = 0;          // of his endless runs
    std::string picture = {};  // of the hero
    std::vector<Find> finds = {};
    Price price = {};  // of calling him back
};

// Panel 54: who gathers where, and what he brings.
class TimedSlotsPanel : public BasePanel {
public:
    std::vector<TimedSlotView> slots;

    void OnAssign(int slot);
    void OnCollect(int slot);
    void OnSkip(int slot);

    void OnEnter() override;
    void Refresh() override;

private:
    void ShowTips();

    double lastTipTime = 0;
    Random chat{1};  // leaves the game's chance alone
};
