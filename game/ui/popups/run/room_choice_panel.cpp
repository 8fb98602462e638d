#include "game/ui/popups/run/room_choice_panel.h"
#include "game/run/level_controller.h"

void RoomChoicePanel::Offer() { roomId = LevelDropTable::RoomBehindSideDoor(); }

void RoomChoicePanel::Choose(bool accept) {
    if (accept) LevelController::get_Instance().forcedNextRoom = roomId;
    CloseTop();
}
