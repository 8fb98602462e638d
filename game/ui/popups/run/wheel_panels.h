#pragma once

#include "engine/base/signal.h"
#include "game/ui/popups/run/event_panel.h"

// Panel 53: a wheel with what the room's event gives. It turns once, for nothing, and tells where it stops.
class LevelWheelPanel : public EventPanel {
public:
    std::vector<RewardCell> sectors;  // clockwise, from the top
    bool canSpin = true;
    int won = -1;  // the sector, once it stands
    Signal<> spinFinished;

    void OnExit() override;
    void Animate() override;
    virtual void Spin();

protected:
    std::vector<LevelDrop> Draw() override { return LevelDropTable::BuildLevelDrops(); }
    void Offer() override;
    virtual void Stop() { spinFinished.Send(); }

private:
    void Turn(int sector);
    void Tick();
    float angle = 0;  // of the wheel, in degrees; clockwise is less
    int passed = 0;   // sectors under the pointer
};

// Panel 8: the stranger's wheel. For a video it turns once more, five times a day.
class TreasureWheelPanel : public LevelWheelPanel {
public:
    static constexpr int mostExtraSpins = 5;  // a day
    bool isExtra = false;
    int extraLeft = 0;

    void Spin() override;

protected:
    void Offer() override;
    void Stop() override;

private:
    bool MayTurnAgain() const;
    static void OfferExtra();
};
