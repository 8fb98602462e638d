#include "game/ui/popups/run/room_choice_panel.h"

void RegisterRunPanels(Types& types) {
    types.Add<RoomChoicePanel, BasePanel>().Fields<&RoomChoicePanel::greeting>().Methods<&RoomChoicePanel::Choose>();
}
