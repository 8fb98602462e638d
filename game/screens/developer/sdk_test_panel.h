#pragma once

#include "game/services/sdk_bridge.h"
#include "game/ui/shows.h"

struct RewardedVideoState;

// For developers: scenes/services.json tries each of the publisher's services and shows what comes back.
class SdkTestPanel : public Screen {
public:
    struct TestAnswer {
        std::string text;
    };
    struct TestCounter {
        std::string name;
        int value = 0;
    };

    int page = 0;
    SdkBackEnd backEnd = SdkBackEnd::Default;  // who answers; a switch changes it
    std::vector<TestAnswer> lines;             // the last five answers
    std::vector<TestCounter> counters;         // of Analytics

    void Start() override;
    void Refresh() override;

    void OnButtonClick(const std::string& label);
    void AddLog(std::string text);

private:
    void ShowButtons();
    void Hear();
    void Answered(const std::string& message, const std::string& payload);
    void Answered(const std::string& message, const std::vector<RewardedVideoState>& states);

    int shownPage = -1;
    std::string knownStates;  // they are told every second
};
