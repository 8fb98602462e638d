#pragma once

#include "game/services/accounts/user_session.h"

#include <memory>

// What the flow below asks of the player's session with the game's server. Tests answer in its place.
class SyncSession {
public:
    virtual ~SyncSession() = default;
    virtual bool IsLoggedIn() const { return UserSession::IsLoggedIn(); }
    virtual void SetLoggedIn(bool on) { UserSession::SetLoggedIn(on); }
    virtual bool IsAccountEmpty() const { return UserSession::IsAccountEmpty(); }
    virtual bool IsTokenGood() const;
    virtual void Login(int kind) { UserSession::Login(kind); }
    virtual Signal<bool, const std::string&>& Changed() { return Service<UserSession>().changed; }

    using Answer = UserSession::Answer;
    virtual void CheckReady(Answer done) { UserSession::CheckReady(std::move(done)); }
    virtual void SyncArchive(Answer done, bool clearAccountId) {
        UserSession::SyncArchive(std::move(done), clearAccountId);
    }
    virtual void Request(const Value& record, Answer done) { UserSession::Request(record, std::move(done)); }
    virtual void QueryList(UserSession::ListAnswer done) { UserSession::QueryList(std::move(done)); }
};

// Sees how the flow goes on.
class AccountSyncListener {
public:
    virtual ~AccountSyncListener() = default;
    virtual void OnStateChanged(int state) = 0;  // AccountSync::State
    virtual void OnSyncFinished() = 0;
    virtual void OnSyncFailed() = 0;
    virtual void OnOffline() = 0;
    virtual void OnLoginFailed() = 0;
    virtual void OnNoArchive() = 0;  // or the game stays as it is
};

// Signs the player in to the game's server and fetches his game from there, while panel 28 shows how far it is. Calls that
// need a sign-in go through Request and Send: they wait until he has done that.
class AccountSync {
public:
    enum State { Ended, NoAccount, SignedOut, Waiting, Fetching, Restored };
    using Completion = std::function<void(int result)>;  // above 0: he is signed in

    // For the buttons of panel 28.
    static void Login(int kind);
    static void Dismiss();  // he plays without
    static void Close();
    static void Cancel();  // fetches no longer

    static void RestoreArchive();
    static void RefreshState();  // for whoever is not signed in
    static void CheckAndSync(Completion done, bool allowRestore);
    static void RequireLogin(Completion done);
    static void Request(const Value& record, std::function<void(const std::string& answer)> onSuccess,
                        std::function<void(int code, const std::string& text)> onFailure);
    static void Send(std::function<void(const Value::List* result)> done);  // null: it failed

    static constexpr int offline = 103, loginNeeded = 104;  // codes for onFailure; 0: the server refused

    static AccountSync& Flow();
    std::unique_ptr<SyncSession> session = std::make_unique<SyncSession>();
    AccountSyncListener* listener = nullptr;
    std::function<void()> onBusy;
    bool busy = false;

private:
    struct Wait;  // for the archive

    void SetUp();
    void SetState(State state);
    void Tell(void (AccountSyncListener::*notice)());
    void Finish(int result);
    void Report(const std::string& what);
    void ReportLogin();

    void Fetch();
    void OnFetched(int code, const std::string& text);
    bool StepWait(Wait& running);
    void OnLoginResult(bool success, const std::string& text, bool fromEvent);
    void OnSignInArchive(bool failed, const std::string& archive, bool quiet);
    void FailSignIn();
    bool Apply(const std::string& archive);

    bool noStoredAccount = false, accountWasEmpty = false;
    bool restoreRequested = false, cancelled = false;
    int loginKind = 0;
    Completion onFinished;
    std::shared_ptr<Wait> wait;  // null: nobody wants the answer any more

    // What has been told of his first sign-in.
    SavedValue<bool> firstLoginPending{"account_first_login", true};
    SavedValue<bool> retryPending{"account_login_retry"}, dismissedPending{"account_login_dismissed"};
};
