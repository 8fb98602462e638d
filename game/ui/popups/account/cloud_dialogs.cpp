#include "game/ui/popups/account/cloud_dialogs.h"
#include "engine/system/application.h"
#include "game/data/tables/localization.h"
#include "game/data/tables/number_text.h"
#include "game/framework/app_bootstrap.h"
#include "game/framework/event_bus.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/level/names.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/services/analytics.h"
#include "game/ui/message_popup.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/account/names.h"

using Upload = CloudSaveManager::Upload;

namespace {
// The player waits for an answer, and can touch nothing; but a disk may never wake up, so after some seconds he plays on.
class Wait {
public:
    explicit Wait(std::function<void()> giveUp) {
        static constexpr float patience = 8;  // seconds
        PanelManager::ShowOverlay();
        const auto end = [wait = *this, giveUp = std::move(giveUp)] {
            if (wait.End()) giveUp();
        };
        PerFrameCallbacker::AddTimer({}, end, false, patience);
    }
    bool End() const {  // whether he has waited until now
        if (!std::exchange(*isOn, false)) return false;
        PanelManager::HideOverlay();
        return true;
    }
    bool IsOn() const { return *isOn; }

private:
    const std::shared_ptr<bool> isOn = std::make_shared<bool>(true);
};

struct LateQuestion {
    int number = 0;
    bool isOpen = false;
};
}  // namespace

static void Report(const char* what) { Analytics::LogEvent("settings", what); }
static void Say(const char* text) { PanelManager::ShowToast(Localization::Get(text)); }

static void Ask(const std::string& question, const MessagePopup::Answer& yes, const MessagePopup::Answer& no) {
    PanelManager::PushPanel<MessagePopup>(PanelId::Message).Show(question, Texts::cloudTitle, yes, no);
}

static void OnDownloadResult(bool success) {
    Report(success ? "download_done" : "download_failed");
    if (!success) Say(Texts::copyNotTaken);
    else Ask(Localization::Get(Texts::copyTaken), {Texts::ok, Application::Quit}, {});
}

static void TakeCopy() {
    Report("conflict_download");
    PanelManager::PopPanel();
    const Wait wait([] { OnDownloadResult(false); });
    const auto answer = [wait](bool success) {
        if (wait.End()) OnDownloadResult(success);
    };
    CloudSaveManager::DownloadSave(answer, true, [wait] { return wait.IsOn(); });
}

static void StayHere() {
    Report("conflict_cancel");
    PanelManager::PopPanel();
}

void CloudDialogs::AskWhichGame() {
    OnDemand<LateQuestion>().isOpen = false;
    const auto played = static_cast<std::int64_t>(AppBootstrap::GetPlayTimeSeconds());
    const bool canTake = CloudSaveManager::CanTakeCopy();
    const std::string question = Localization::Fill(canTake ? Texts::conflict : Texts::newerCopy,
                                                    TimeText(CloudSaveManager::GetCloudPlayTime()), TimeText(played));
    const MessagePopup::Answer take{Texts::takeCopy, TakeCopy};
    Ask(question, canTake ? take : MessagePopup::Answer(), {Texts::stayHere, StayHere});
}

int CloudDialogs::FindLateQuestion() {
    const LateQuestion& question = OnDemand<LateQuestion>();
    return question.isOpen ? question.number : 0;
}

static void AskAtHome() {
    OnDemand<LateQuestion>() = {OnDemand<LateQuestion>().number + 1, true};
    EventBus::Send(Events::popupWaits);
}

static void OnUploadResult(Upload result, bool hasWaited) {
    if (result == Upload::CloudIsAhead) return hasWaited ? CloudDialogs::AskWhichGame() : AskAtHome();
    const bool isDone = result == Upload::Done;
    Report(isDone ? "upload_done" : result == Upload::NotSignedIn ? "upload_not_signed_in" : "upload_failed");
    Say(isDone ? Texts::copied : Texts::copyFailed);
}

void CloudDialogs::KeepCopy() {
    const Wait wait([] { Say(Texts::copying); });
    Report("upload");
    CloudSaveManager::UploadSave([wait](Upload result) { OnUploadResult(result, wait.End()); }, true);
}

// The question stays until he has answered it, also while he chooses.
static void OnPlaceChosen(bool success, bool hasWaited) {
    const auto answer = [](Upload result) { OnUploadResult(result, false); };
    if (!hasWaited) return success ? CloudSaveManager::UploadSave(answer, false) : Say(Texts::copyFailed);
    PanelManager::PopPanel();
    if (success) return CloudDialogs::KeepCopy();  // or he takes the longer game that is there already
    const std::string text = Localization::Fill(Texts::cloudPromptFailed, Localization::Get(Texts::cloudName));
    Ask(text, {}, {Texts::closeLabel, BasePanel::CloseTop});
}

void CloudDialogs::OfferPlace() {
    const auto choose = [] {
        const Wait wait([] {
            PanelManager::PopPanel();
            Say(Texts::copying);
        });
        CloudSaveManager::SignIn(false, [wait](bool success) { OnPlaceChosen(success, wait.End()); });
    };
    const std::string text = Localization::Fill(Texts::cloudPrompt, Localization::Get(Texts::cloudName));
    Ask(text, {Texts::choosePlace, choose}, {Texts::chooseLater, BasePanel::CloseTop});
}

// Only once the disk has answered, or they would open in the middle of a later run.
void CloudDialogs::ShowLeaderboards() {
    const Wait wait([] { Say(Texts::placeMissing); });
    const auto show = [wait](bool, const CloudSaveManager::Entries&) {
        if (wait.End()) CloudSaveManager::ShowLeaderboards({});
    };
    CloudSaveManager::SignIn(false, [=](bool success) {
        if (success) CloudSaveManager::LoadLeaderboard(Leaderboards::endless, show, false);
        else if (wait.End()) Say(Texts::placeNeeded);
    });
}
