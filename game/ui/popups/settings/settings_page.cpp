#include "game/ui/popups/settings/settings_page.h"
#include "engine/system/application.h"
#include "game/data/program/app.h"
#include "game/data/tables/localization.h"
#include "game/progress/settings_record.h"

void SettingsPage::Refresh() {
    musicOn = SettingsRecord::Get().musicOn;
    soundOn = SettingsRecord::Get().soundOn;
    hasHaptics = App::hasHaptics;
    hapticsOn = App::IsHapticsOn();
    language = Localization::get_Language();
    version = Application::Version();
}

void SettingsPage::OnMusicClick() {
    SettingsRecord chosen = SettingsRecord::Get();
    chosen.musicOn = !chosen.musicOn;
    SettingsRecord::Set(chosen);
}

void SettingsPage::OnSoundClick() {
    SettingsRecord chosen = SettingsRecord::Get();
    chosen.soundOn = !chosen.soundOn;
    SettingsRecord::Set(chosen);
}

void SettingsPage::OnHapticsClick() {
    App::SetHapticsOn(!App::IsHapticsOn());
    if (App::IsHapticsOn()) App::Haptic(1);  // so this is what it feels like
}
