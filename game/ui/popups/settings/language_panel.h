#pragma once

#include "game/ui/base_panel.h"

// Panel 20. A new language shows at once, everywhere.
class LanguagePanel : public BasePanel {
public:
    struct Language {
        std::string name;  // as the texts call it
    };
    std::vector<Language> languages;
    std::string currentLanguage;

    void SelectLanguage(int language);

    void Awake() override;
    void Refresh() override;
};
