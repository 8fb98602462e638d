#pragma once

#include "game/ui/base_panel.h"

// Panel 9: a side door. Whoever goes in finds a harder room, with a skill in it, in place of the next one.
class RoomChoicePanel : public BasePanel {
public:
    int roomId = 0;    // behind the door
    int greeting = 1;  // one of three

    void OnEnter() override;
    void Choose(bool accept);
};
