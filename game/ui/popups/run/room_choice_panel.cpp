#include "game/ui/popups/run/room_choice_panel.h"
#include "game/run/level_controller.h"

std::vector<LevelDrop> RoomChoicePanel::Draw() { return {{{}, LevelDrop::Room, LevelDropTable::RoomBehindSideDoor()}}; }

void RoomChoicePanel::Choose(bool accept) {
    if (accept) LevelController::get_Instance().forcedNextRoom = Goods().at(0).id;
    CloseTop();
}
