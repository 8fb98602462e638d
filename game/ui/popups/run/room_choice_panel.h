#pragma once

#include "game/ui/popups/run/event_panel.h"

// Panel 9: a side door. Whoever goes in finds a harder room, with a skill in it, in place of the next one.
class RoomChoicePanel : public EventPanel {
public:
    void Choose(bool accept);

private:
    std::vector<LevelDrop> Draw() override;
};
