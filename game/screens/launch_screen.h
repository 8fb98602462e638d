#pragma once

#include "game/ui/shows.h"

// What can be fetched. The message tells players why they want it.
struct VersionRecord {
    std::string version, message, address;
};

// The first that a player sees. The bar runs while newer tables and texts are looked for, and then while the boards are
// photographed. The next scene waits behind it.
class LaunchScreen : public Screen {
public:
    enum class Phase { Starting, Checking, Loading, Downloading, Failed };

    std::string nextScene;
    float fillSpeed = 25;         // percent of the bar in a second
    VersionRecord versionRecord;  // of the download and of the update that are offered

    Phase phase = Phase::Starting;
    float progress = 0;             // of the bar: 0 to 1
    int percent = 0;                // of the bar, for its label
    std::string tip;                // text key: something to read meanwhile
    bool isBoardSeen = false;       // a moment after the bar, since its photograph may take a while
    bool canSkip = false;           // the check takes too long
    float received = 0, whole = 0;  // megabytes of a download

    void Start() override;
    void Update() override;
    void Refresh() override { percent = static_cast<int>(progress * 100); }

    void OnSkipPressed();
    void StartDownload();
    // The start stands still behind them.
    void ShowDownloadOffer();
    void ShowUpdatePrompt();

private:
    void BeginResourceCheck();
    void OnCheckProgress(float value);
    void OnCheckResult(int code);
    void FinishCheck();
    void ShowBoard();
    void OnDownloadDone(int status);
    void LookForNewProgram();
    void RunCheck(float delta);
    void RunLoading(float step);
    void ContinueToGame();

    double startTime = 0;   // seconds since the machine's start
    float checkTarget = 0;  // as far as the bar may creep: 0 to 1
    float waitTime = 0;     // seconds since the check began
    bool skipped = false, halted = false, finished = false;
    bool hasNewFiles = false;
};
