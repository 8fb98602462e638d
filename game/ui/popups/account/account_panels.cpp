/*
 * Shows the state of the sign-in flow, asks for a rating, and uploads the save. The sign-in panel
 * holds no logic of its own: it listens to the flow, turns the state into flags for its controls,
 * and passes taps back.
 */
#include "game/ui/popups/account/account_panels.h"
#include "engine/system/application.h"
#include "game/data/program/app.h"
#include "game/data/tables/localization.h"
#include "game/progress/shop/notice_list.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/account/names.h"

static void Tell(const char* text) { PanelManager::ShowToast(Localization::Get(text)); }

// Signing in.
void AccountSyncPanel::OnEnter() {
    AccountSync::Flow().listener = this;
    BasePanel::OnEnter();
    PanelManager::HideOverlay();
}

void AccountSyncPanel::StopListening() {
    AccountSync& flow = AccountSync::Flow();
    // Another panel may have taken over as listener by now, and it must keep its place.
    if (flow.listener == this) flow.listener = nullptr;
}

void AccountSyncPanel::OnExit() {
    // Listening stops first, since Close sets the state to Ended and SetMode would then pop a
    // panel. If the flow itself has ended, busy is already false and nothing is closed twice.
    StopListening();
    BasePanel::OnExit();
    if (AccountSync::Flow().busy) AccountSync::Close();  // by its cross
}

void AccountSyncPanel::OnDestroy() { StopListening(); }

void AccountSyncPanel::SetMode(int state) {
    mode = state;
    if (mode == AccountSync::Ended && PanelManager::Top<AccountSyncPanel>()) PanelManager::PopPanel();
}

void AccountSyncPanel::Refresh() {
    canSignIn = mode == AccountSync::NoAccount || mode == AccountSync::SignedOut;
    isWaiting = mode == AccountSync::Waiting || mode == AccountSync::Fetching;
    canCancel = mode == AccountSync::Fetching;
    isRestored = mode == AccountSync::Restored;
}

void AccountSyncPanel::Quit() { Application::Quit(); }

void AccountSyncPanel::OnSyncFinished() { Tell(Texts::syncFinished); }
void AccountSyncPanel::OnSyncFailed() { Tell(Texts::syncFailed); }
void AccountSyncPanel::OnOffline() { Tell(Texts::signInOffline); }
void AccountSyncPanel::OnLoginFailed() { Tell(Texts::loginFailed); }
void AccountSyncPanel::OnNoArchive() { Tell(Texts::noArchive); }

// Rating.
void RatingPanel::Rate() {
    CloseTop();
    App::RequestReview();
}

// The copy.
Timeline& CloudUploadPanel::PlayEnterAnimation() {
    Tweens::Kill(gameObject);
    PanelManager::RefreshPause();
    NoticeList::Fetch();
    // This panel fades and doesn't grow, so its content needs full size from the start.
    content->transform.localScale = Vec3(1);
    canvasGroup->alpha = 0;
    return Tweens::Start(gameObject).Unscaled().Append(FadeTo(canvasGroup, 1).In(0.5f)).Callback([this] { Upload(); });
}

void CloudUploadPanel::Upload() {
    const Ref<CloudUploadPanel> self(this);
    CloudSaveManager::UploadSave(
        [self](CloudSaveManager::Upload) {
            // The answer may come when the panel is gone or covered, and CloseTop would then hit
            // another one.
            if (self && PanelManager::Top().Get() == self.Get()) CloseTop();
        },
        false);
}
