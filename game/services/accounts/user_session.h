#pragma once

#include "engine/base/value.h"
#include "game/save/saved_value.h"
#include "game/services/accounts/local_login.h"

// The player's account with the game's own server, as the save knows it. The server takes no logins yet, so none counts, and
// no archive comes: each operation says so, or what else is missing.
class UserSession {
public:
    enum Code { Ready = 0, NotLoggedIn = 1, Offline = 2, Failed = 4 };
    using Answer = std::function<void(int code, const std::string& text)>;  // may be none
    using ListAnswer = std::function<void(int code, const std::string& text, const Value::List& list)>;

    void SetUp();  // after LocalLogin

    static bool IsLoggedIn() { return Service<UserSession>().loggedIn; }
    static void SetLoggedIn(bool on) { Service<UserSession>().loggedIn = on; }
    static bool IsAccountEmpty() { return Service<UserSession>().accountId.Value().empty(); }
    static const LocalUser* GetUserInfo();             // null when there is none
    static constexpr auto tokenKey = "account_token";  // in the save
    static const std::string& GetToken() { return Service<UserSession>().token; }

    static void Login(int kind);               // `changed` tells how it ended
    Signal<bool, const std::string&> changed;  // does the login count; message

    // Writes the session into the save, also while saving is off. After an import, with `reloadIndex`: this computer's session
    // stays.
    static void PersistAll(bool reloadIndex);

    static void CheckReady(Answer done);
    static void SyncArchive(Answer done, bool clearAccountId);
    static void Request(const Value& record, Answer done);
    static void QueryList(ListAnswer done, const std::optional<Value>& item = {});
    static void QueryUnavailable(ListAnswer done);
    static void MakeRandomName(Answer done);

private:
    static void OnLoginResult(bool success, const std::string& message);
    static void FinishLogin(const std::string& message);
    static int CodeNow();

    SavedValue<std::string> accountId{"account_id"};  // whose save this is
    SavedValue<LocalUser> user{"account_user"};
    SavedValue<std::string> token{tokenKey};
    SavedValue<bool> loggedIn{"account_logged_in"};
    bool loginRunning = false;
};
