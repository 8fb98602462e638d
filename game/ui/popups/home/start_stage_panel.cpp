#include "game/ui/popups/home/start_stage_panel.h"
#include "game/core/sound_manager.h"
#include "game/level/names.h"
#include "game/progress/run_start.h"

void StartStagePanel::Awake() {
    BasePanel::Awake();
    SoundManager::SetMusicClip(fmt::format(Sounds::music, "home"));
}

void StartStagePanel::OnStart() { StartFirstLevel(); }
