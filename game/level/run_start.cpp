#include "game/level/run_start.h"
#include "game/run/level_controller.h"

void RunStart::Start() { LevelController::get_Instance().StartLevel(chapter); }
