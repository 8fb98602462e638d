#pragma once

#include "game/ui/shows.h"

// The last page of the home screen. A row stands there only when somebody answers it.
class SettingsPage : public Screen {
public:
    bool musicOn = true, soundOn = true;
    bool hasHaptics = false, hapticsOn = false;
    bool hasServers = false, mayRecognise = false;  // this computer
    std::string language, version;

    void OnMusicClick();
    void OnSoundClick();
    void OnHapticsClick();
    void OnOptInClick();

    void Refresh() override;
};
