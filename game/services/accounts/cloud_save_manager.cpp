#include "game/services/accounts/cloud_save_manager.h"
#include "engine/system/application.h"
#include "game/data/program/resource_version.h"
#include "game/framework/event_bus.h"
#include "game/services/accounts/in_game.h"
#include "game/services/names.h"

void CloudSaveManager::SetUp() {
    LoadAchievementTable();
    LoadLeaderboardTable();
    Service<ResourceVersion>().onNewFile.Add({}, [](const std::string& file) {
        if (file == "tables/awards.json") LoadAchievementTable();
        if (file == "tables/leaderboards.json") LoadLeaderboardTable();
    });
    EventBus::Listen({}, Events::uploadWanted, [] { UploadSave({}, false); });
    Service<Application>().onPause.Add({}, [](bool paused) {
        if (paused) UploadAtOnce();
    });
    Service<Application>().onQuit.Add({}, &UploadAtOnce);
    if (!Brindlekit::IsRunning()) return;
    Account().onInitialised = InGame(&OnInitializeComplete);
    Account().isWhole = &IsWhole;
    Account().onReturned = InGame([] {
        FlushLocalRecords();
        UploadSave({}, false);  // the copy that it has missed
    });
    Account().onCloudLoaded = InGame(&OnCloudLoadComplete);
    Account().onCloudSaved = InGame(&OnCloudSaveComplete);
    PerFrameCallbacker::AddTimer(
        {}, [] { Account().Initialise(true, false, false); }, false, 0);
}

void CloudSaveManager::OnInitializeComplete() {
    Account().onInitialised = {};
    Manager().initialised = true;
    PerFrameCallbacker::AddTimer({}, &AfterInitialise, false, 4);
}

void CloudSaveManager::AfterInitialise() {
    if (Manager().firstLaunchPending) Manager().firstLaunchPending = false;
    else SignIn(false, {}, Place::Remembered);
}

void CloudSaveManager::SignIn(bool silent, Done done, Place place) {
    CloudSaveManager& manager = Manager();
    if (!manager.initialised || IsSignedIn()) {
        if (!silent) manager.signInRunning = false;
        if (done) done(IsSignedIn());
        return;
    }
    if (silent && manager.signInRunning) return;
    manager.signInRunning = true;
    LogNote("Account: signing in.");
    const auto hasGivenUp = std::make_shared<bool>(false);
    const auto answer = [=](bool success) {
        Manager().signInRunning = false;
        LogNote(success ? "Account: signed in." : "Account: nobody is signed in.");
        if (success) FlushLocalRecords();
        if (done && !*hasGivenUp) done(success);
    };
    // Whoever asks while another sign-in runs gets the answer of that.
    Account().SignIn(false, !silent && place == Place::Ask, InGame(answer));
    if (silent) return;
    WatchSignIn([=] {
        *hasGivenUp = true;
        if (done) done(false);
    });
}

// A disk may never answer.
void CloudSaveManager::WatchSignIn(std::function<void()> giveUp) {
    static constexpr float longest = 16;  // seconds
    const std::string name = fmt::format("sign-in {}", ++Manager().signIns);
    PerFrameCallbacker::StartTask(PerFrameCallbacker::get_Instance(), name, [giveUp, left = longest]() mutable {
        if (!Manager().signInRunning || IsSignedIn()) return false;
        left -= PerFrameCallbacker::GetDeltaTime();
        if (left >= 0) return true;
        LogNote("Account: no answer.");
        giveUp();
        return false;
    });
}

bool CloudSaveManager::IsSignedIn() { return Manager().initialised && Account().IsSignedIn(); }

void CloudSaveManager::SignOut() {
    if (IsSignedIn()) Account().SignOut();
}

std::optional<std::string> CloudSaveManager::GetPlayerId() {
    return IsSignedIn() ? std::optional(Account().PlayerId()) : std::nullopt;
}

std::optional<std::string> CloudSaveManager::GetPlayerName() {
    return IsSignedIn() ? std::optional(Account().PlayerName()) : std::nullopt;
}
