#include "game/ui/popups/settings/language_panel.h"
#include "game/data/tables/localization.h"
#include "game/progress/settings_record.h"

void LanguagePanel::Awake() {
    BasePanel::Awake();
    for (const std::string& each : Localization::get_Languages()) languages.push_back({each});
}

void LanguagePanel::Refresh() { currentLanguage = Localization::ShownLanguage(); }

void LanguagePanel::SelectLanguage(int language) {
    SettingsRecord chosen = SettingsRecord::Get();
    chosen.language = languages.at(language).name;
    SettingsRecord::Set(chosen);
}
