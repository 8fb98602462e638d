#include "game/ui/popups/run/room_choice_panel.h"
#include "engine/base/random.h"
#include "game/level/level_drop_table.h"
#include "game/run/level_controller.h"

void RoomChoicePanel::OnEnter() {
    roomId = LevelDropTable::RoomBehindSideDoor();
    greeting = Service<Random>().Range(1, 4);
    BasePanel::OnEnter();
}

void RoomChoicePanel::Choose(bool accept) {
    if (accept) LevelController::get_Instance().forcedNextRoom = roomId;
    CloseTop();
}
