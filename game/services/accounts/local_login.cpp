#include "game/services/accounts/local_login.h"
#include "engine/system/application.h"

static LocalLogin& Local() { return Service<LocalLogin>(); }

void LocalLogin::Authenticate() {
    LocalLogin& local = Local();
    if (local.authenticating || local.authenticated) return;
    local.authenticating = true;
    local.authenticated = true;  // this computer needs no time for it
    local.authenticating = false;
    local.onAuthenticated.Send(true);
}

void LocalLogin::Login(Callback done) {
    LocalLogin& local = Local();
    if (local.loginRunning) return;
    local.loginRunning = true;
    local.pendingCallback = std::move(done);
    if (local.authenticated) return Finish(true, "");
    Authenticate();
    Finish(false, "this computer was not ready");
}

void LocalLogin::Finish(bool success, const std::string& message) {
    LocalLogin& local = Local();
    local.loginRunning = false;
    const Callback done = std::exchange(local.pendingCallback, {});
    if (success) {
        const bool isWhole = local.idText.starts_with(idPrefix);
        local.user = {1, isWhole ? local.idText : Application::DeviceId() + local.idText, "Player", "local"};
        local.hasUser = true;
    }
    local.loginFinished.Send(success, message);
    if (done) done(success);
}

void LocalLogin::SignOut() {
    if (!Local().loginRunning) Local().hasUser = false;
}

const LocalUser* LocalLogin::GetUser() { return Local().authenticated && Local().hasUser ? &Local().user : nullptr; }
