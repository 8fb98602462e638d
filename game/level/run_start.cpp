#include "game/level/run_start.h"
#include "game/core/sound_manager.h"
#include "game/level/names.h"
#include "game/run/level_controller.h"

void RunStart::Start() {
    SoundManager::SetMusicClip(Sounds::music);
    LevelController::get_Instance().StartLevel(chapter);
}
