#include "game/core/effects/effect_sound.h"
#include "game/core/sound_manager.h"

void EffectSound::OnEnable() { SoundManager::PlaySound(sound); }
