#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/account/account_sync.h"

// Panel 28: how far the sign-in is, and what the player can do now. The flow opens and closes it.
class AccountSyncPanel : public BasePanel, public AccountSyncListener {
public:
    int mode = 0;  // AccountSync::State
    bool canSignIn = false, isWaiting = false, canCancel = false, isRestored = false;

    void SetMode(int state);
    void Refresh() override;
    void OnEnter() override;
    void OnExit() override;
    void OnDestroy() override;

    void Confirm() { AccountSync::Dismiss(); }
    void LoginWith(int kind) { AccountSync::Login(kind); }
    void UseLocal() { AccountSync::Cancel(); }
    void Quit();

private:
    void OnStateChanged(int state) override { SetMode(state); }
    void OnSyncFinished() override;
    void OnSyncFailed() override;
    void OnOffline() override;
    void OnLoginFailed() override;
    void OnNoArchive() override;
    void StopListening();
};

// Panel 27 comes once. It opens the game's page in the store.
class RatingPanel : public BasePanel {
public:
    void Rate();
};

// Panel 46 fades in, writes the copy of the game, and goes.
class CloudUploadPanel : public BasePanel {
public:
    Timeline& PlayEnterAnimation() override;

private:
    void Upload();
};
