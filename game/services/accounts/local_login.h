#pragma once

#include "engine/base/services.h"
#include "engine/base/signal.h"

#include <string>

// Who plays, as a login knows him. No id: nobody.
struct LocalUser {
    int kind = 0;
    std::string id, name, token;
};

// The login where no account is involved: this computer says who plays here.
class LocalLogin {
public:
    using Callback = std::function<void(bool success)>;

    // One at a time: another one meanwhile is ignored. The first one without Authenticate fails, and makes up for that.
    static void Login(Callback done);
    static void Authenticate();
    static void SignOut();
    static const LocalUser* GetUser();  // null while there is none
    static void SetUser(LocalUser user) { Service<LocalLogin>().user = std::move(user); }

    static bool IsLoggedIn() { return GetUser(); }
    static bool IsAuthenticated() { return Service<LocalLogin>().authenticated; }
    static bool IsAuthenticating() { return Service<LocalLogin>().authenticating; }
    static bool IsLoginRunning() { return Service<LocalLogin>().loginRunning; }

    Signal<bool, const std::string&> loginFinished;  // success, message
    Signal<bool> onAuthenticated;

    static constexpr auto idPrefix = "user:";  // of an id that needs no computer
    std::string idText = "@lumbrook";

private:
    static void Finish(bool success, const std::string& message);

    Callback pendingCallback;
    bool loginRunning = false, authenticated = false, authenticating = false, hasUser = false;
    LocalUser user;
};
