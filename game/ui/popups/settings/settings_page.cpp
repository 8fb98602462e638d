#include "game/ui/popups/settings/settings_page.h"
#include "engine/system/application.h"
#include "game/data/program/app.h"
#include "game/data/tables/localization.h"
#include "game/online/switches/config_switches.h"
#include "game/progress/settings_record.h"
#include "game/run/game_root.h"
#include "game/services/library.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/account/cloud_dialogs.h"
#include "game/ui/popups/settings/names.h"

#include <array>

// Where there is a server, it says for which versions of the game a link is good.
static bool IsOpen(bool isSwitchedOn) { return isSwitchedOn || App::GetSdkSettings().serverUrl.empty(); }

void SettingsPage::Refresh() {
    musicOn = SettingsRecord::Get().musicOn;
    soundOn = SettingsRecord::Get().soundOn;
    hasHaptics = App::hasHaptics;
    hapticsOn = App::IsHapticsOn();
    hasServers = Library::HasServers();
    mayRecognise = Library::MayRecognise();
    canRate = Library::HasStore();
    const AppSettingsRow& links = App::GetSdkSettings();
    websiteUrl = IsOpen(ConfigSwitches::IsVersionAtMostSwitch()) ? links.websiteUrl : "";
    const bool isCommunityOpen = IsOpen(GameRoot::IsConditionReached());
    communityUrl = isCommunityOpen ? links.communityUrl : "";
    supportUrl = isCommunityOpen ? links.supportUrl : "";
    language = Localization::ShownLanguage();
    version = Application::Version();
}

static void Switch(bool SettingsRecord::*what) {
    SettingsRecord chosen = SettingsRecord::Get();
    chosen.*what = !(chosen.*what);
    SettingsRecord::Set(chosen);
}

void SettingsPage::OnMusicClick() { Switch(&SettingsRecord::musicOn); }
void SettingsPage::OnSoundClick() { Switch(&SettingsRecord::soundOn); }

void SettingsPage::OnHapticsClick() {
    App::SetHapticsOn(!App::IsHapticsOn());
    if (App::IsHapticsOn()) App::Haptic(1);  // so this is what it feels like
}

void SettingsPage::OnOptInClick() {
    const auto answer = [](bool may) {
        return [may] {
            PanelManager::PopPanel();
            Library::SetMayRecognise(may);
        };
    };
    PanelManager::PushPanel<MessagePopup>(PanelId::OptIn)
        .Show({}, Texts::mayRecognise, {Texts::yes, answer(true)}, {Texts::no, answer(false)});
}

void SettingsPage::OnCloudUploadClick() { CloudDialogs::KeepCopy(); }

void SettingsPage::OnRateClick() { App::RequestReview(); }

void SettingsPage::OnLinkClick(int link) {
    Application::OpenUrl(std::array{websiteUrl, communityUrl, supportUrl}.at(link));
}

void SettingsPage::OnPrivacyClick() { PanelManager::ShowLocalPage(); }
