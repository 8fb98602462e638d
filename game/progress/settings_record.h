#pragma once

#include <string>

// What the player has chosen in the settings. It goes wherever his save goes.
struct SettingsRecord {
    bool musicOn = true, soundOn = true;
    std::string language;  // empty: that of the system

    static const SettingsRecord& Get();
    static void Set(const SettingsRecord& chosen);  // it holds at once
    static void Apply();                            // when the game starts, or with another save
};
