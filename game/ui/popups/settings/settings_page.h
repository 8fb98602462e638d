#pragma once

#include "game/ui/shows.h"

// The last page of the home screen. A row stands there only when somebody answers it.
class SettingsPage : public Screen {
public:
    bool musicOn = true, soundOn = true;
    bool hasHaptics = false, hapticsOn = false;
    bool hasServers = false, mayRecognise = false;  // this computer
    bool canRate = false;
    std::string websiteUrl, communityUrl, supportUrl;
    std::string language, version;

    void OnMusicClick();
    void OnSoundClick();
    void OnHapticsClick();
    void OnOptInClick();
    void OnCloudUploadClick();
    void OnRateClick();
    void OnLinkClick(int link);
    void OnPrivacyClick();

    void Refresh() override;
};
