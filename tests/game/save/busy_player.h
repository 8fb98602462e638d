#pragma once

#include "tests/game/online/online_world.h"

// A player who does everything that leaves something in his save.
class BusyPlayer {
public:
    explicit BusyPlayer(OnlineWorld& world) : world(world) {}

    void PlayForAWeek();  // and closes the game in the middle of a run

private:
    void CloseWhateverOpens(int seconds);
    void GoOnline();
    void UseThePublishersServices();
    void Grow();
    void TakeGifts();
    void GoShopping();
    void ImproveGear();
    void LookAround();
    void ChangeSettings();
    void BeginARun();
    void WinTheNextRoom();
    void MeetStrangers();

    OnlineWorld& world;
};
