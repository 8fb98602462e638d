#include "game/progress/settings_record.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/progress/game_data_manager.h"

const SettingsRecord& SettingsRecord::Get() { return GameDataManager::get_Instance().audioSettings.Value(); }

void SettingsRecord::Set(const SettingsRecord& chosen) {
    GameDataManager::get_Instance().audioSettings = chosen;
    Apply();
}

void SettingsRecord::Apply() {
    if (!SaveStore::Has(GameDataManager::get_Instance().audioSettings.key)) return;  // he has never chosen anything
    const SettingsRecord& now = Get();
    SoundManager::SetMusicVolume(now.musicOn ? SoundManager::usualMusicVolume : 0);
    SoundManager::SetSoundVolume(now.soundOn ? 1 : 0);
    Localization::SetLanguage(now.language.empty() ? Localization::get_SystemLanguage() : now.language);
}
