#include "game/ui/popups/account/cloud_dialogs.h"
#include "engine/system/application.h"
#include "game/data/tables/localization.h"
#include "game/data/tables/number_text.h"
#include "game/framework/app_bootstrap.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/services/analytics.h"
#include "game/ui/message_popup.h"
#include "game/ui/names.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/account/names.h"

using Upload = CloudSaveManager::Upload;

static void Report(const char* what) { Analytics::LogEvent("settings", what); }

static void Ask(const std::string& question, const MessagePopup::Answer& yes, const MessagePopup::Answer& no) {
    PanelManager::PushPanel<MessagePopup>(PanelId::Message).Show(question, Texts::cloudTitle, yes, no);
}

static void OnDownloadResult(bool success) {
    PanelManager::HideOverlay();
    Report(success ? "download_done" : "download_failed");
    if (!success) PanelManager::ShowToast(Localization::Get(Texts::copyNotTaken));
    else Ask(Localization::Get(Texts::copyTaken), {Texts::ok, Application::Quit}, {});
}

static void TakeCopy() {
    Report("conflict_download");
    PanelManager::PopPanel();
    PanelManager::ShowOverlay();
    CloudSaveManager::DownloadSave(OnDownloadResult, true);
}

static void StayHere() {
    Report("conflict_cancel");
    PanelManager::PopPanel();
}

static void AskWhichGame() {
    const auto played = static_cast<std::int64_t>(AppBootstrap::GetPlayTimeSeconds());
    const bool canTake = CloudSaveManager::CanTakeCopy();
    const std::string question = Localization::Fill(canTake ? Texts::conflict : Texts::newerCopy,
                                                    TimeText(CloudSaveManager::GetCloudPlayTime()), TimeText(played));
    const MessagePopup::Answer take{Texts::takeCopy, TakeCopy};
    Ask(question, canTake ? take : MessagePopup::Answer(), {Texts::stayHere, StayHere});
}

static void OnUploadResult(Upload result) {
    PanelManager::HideOverlay();
    if (result == Upload::CloudIsAhead) return AskWhichGame();
    const bool isDone = result == Upload::Done;
    Report(isDone ? "upload_done" : result == Upload::NotSignedIn ? "upload_not_signed_in" : "upload_failed");
    PanelManager::ShowToast(Localization::Get(isDone ? Texts::copied : Texts::copyFailed));
}

void CloudDialogs::KeepCopy() {
    PanelManager::ShowOverlay();
    Report("upload");
    CloudSaveManager::UploadSave(OnUploadResult, true);
}

// The question stays until he has answered it, also while he chooses.
static void OnPlaceChosen(bool success) {
    PanelManager::HideOverlay();
    PanelManager::PopPanel();
    if (success) return CloudDialogs::KeepCopy();  // or he takes the longer game that is there already
    const std::string text = Localization::Fill(Texts::cloudPromptFailed, Localization::Get(Texts::cloudName));
    Ask(text, {}, {Texts::closeLabel, BasePanel::CloseTop});
}

void CloudDialogs::OfferPlace() {
    const auto choose = [] {
        PanelManager::ShowOverlay();
        CloudSaveManager::SignIn(false, OnPlaceChosen);
    };
    const std::string text = Localization::Fill(Texts::cloudPrompt, Localization::Get(Texts::cloudName));
    Ask(text, {Texts::choosePlace, choose}, {Texts::chooseLater, BasePanel::CloseTop});
}

void CloudDialogs::ShowLeaderboards() {
    if (CloudSaveManager::IsSignedIn()) return CloudSaveManager::ShowLeaderboards({});
    PanelManager::ShowOverlay();
    CloudSaveManager::ShowLeaderboards([](bool success) {
        PanelManager::HideOverlay();
        if (!success) PanelManager::ShowToast(Localization::Get(Texts::loginFailed));
    });
}
