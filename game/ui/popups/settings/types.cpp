#include "game/ui/popups/settings/language_panel.h"
#include "game/ui/popups/settings/settings_page.h"

void RegisterSettingsPanels(Types& types) {
    types.Add<SettingsPage, Screen>()
        .Fields<&SettingsPage::musicOn, &SettingsPage::soundOn, &SettingsPage::hasHaptics, &SettingsPage::hapticsOn,
                &SettingsPage::language, &SettingsPage::version>()
        .Fields<&SettingsPage::hasServers, &SettingsPage::mayRecognise>()
        .Methods<&SettingsPage::OnMusicClick, &SettingsPage::OnSoundClick, &SettingsPage::OnHapticsClick>()
        .Methods<&SettingsPage::OnOptInClick>()
        .Fields<&SettingsPage::canRate, &SettingsPage::websiteUrl, &SettingsPage::communityUrl,
                &SettingsPage::supportUrl>()
        .Methods<&SettingsPage::OnCloudUploadClick, &SettingsPage::OnRateClick, &SettingsPage::OnLinkClick>()
        .Methods<&SettingsPage::OnPrivacyClick>();
    types.Add<LanguagePanel::Language>().Fields<&LanguagePanel::Language::name>();
    types.Add<LanguagePanel, BasePanel>()
        .Fields<&LanguagePanel::languages, &LanguagePanel::currentLanguage>()
        .Methods<&LanguagePanel::SelectLanguage>();
}
