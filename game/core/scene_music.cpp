#include "game/core/scene_music.h"
#include "game/core/sound_manager.h"

void SceneMusic::Start() { SoundManager::SetMusicClip(piece); }
