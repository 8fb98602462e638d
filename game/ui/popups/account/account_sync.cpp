/*
 * Leads the player through signing in and fetching his saved game. One shared flow holds the
 * state; SetState changes it, opens the panel when the flow gets busy, and tells the listener.
 * There are two ways through: a restore, marked by restoreRequested, simply ends, while a call
 * that needs a sign-in ends through Finish, whose result decides whether the call is repeated.
 * Answers arrive later through callbacks, so these check whether they still matter.
 */
#include "game/ui/popups/account/account_sync.h"
#include "engine/system/application.h"
#include "game/data/tables/localization.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/services/analytics.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/account/names.h"

// The wait counts frames, not time: 1.7 takes about 102 of them, which is 1.7 seconds at 60 frames
// a second and twice that at 30.
static constexpr float shortestWait = 1.7f, stepOfWait = 0.01667f;  // seconds; a fixed step a frame

static bool IsLoginMissing(int code) {
    static constexpr int ended = 3;  // a session that was good once
    return code == UserSession::NotLoggedIn || code == ended;
}

// Shared by the frame task and the callbacks of one fetch. Comparing it with the flow's current
// wait shows whether that fetch still counts.
struct AccountSync::Wait {
    float remaining = shortestWait;
    bool ended = false;
    std::optional<std::pair<int, std::string>> answer = {};
};

bool SyncSession::IsTokenGood() const {
    const LocalUser* user = UserSession::GetUserInfo();
    return (user ? user->token : "") == UserSession::GetToken();
}

AccountSync& AccountSync::Flow() {
    AccountSync& flow = OnDemand<AccountSync>();
    // onBusy also marks that SetUp has run, so the session gets its listener only once.
    if (!flow.onBusy) flow.SetUp();
    return flow;
}

void AccountSync::SetUp() {
    onBusy = [] { PanelManager::PushPanel(PanelId::AccountSync); };
    session->Changed().Add({}, [this](bool success, const std::string& text) { OnLoginResult(success, text, true); });
}

void AccountSync::SetState(State state) {
    // Without its wait, a running fetch stops its task and drops its answer.
    if (state == Ended) wait = nullptr;
    PerFrameCallbacker::SetHold(state != Ended);  // the longer game counts, so waiting for it is no play time
    // True only on the way from idle to busy: SignedOut after Ended opens the panel, Waiting after
    // SignedOut doesn't. It comes before the listener is told, so a panel that registers while it
    // opens hears this state too.
    if (!std::exchange(busy, state != Ended) && busy) onBusy();
    if (listener) listener->OnStateChanged(state);
}

void AccountSync::Tell(void (AccountSyncListener::*notice)()) {
    if (listener) (listener->*notice)();
}

void AccountSync::Finish(int result) {  // the next one may need a sign-in, too
    SetState(Ended);
    // The callback is taken out before it runs, because it may repeat a request that stores a new
    // one.
    if (const Completion done = std::exchange(onFinished, nullptr)) done(result);
}

// Buttons.
void AccountSync::Login(int kind) {
    AccountSync& flow = Flow();
    if (!Application::IsOnline()) return flow.Tell(&AccountSyncListener::OnOffline);
    flow.loginKind = kind;
    // Noted before the sign-in can change it; OnLoginResult needs the old answer. The result
    // itself comes through the session's Changed event.
    flow.accountWasEmpty = flow.session->IsAccountEmpty();
    flow.SetState(Waiting);
    flow.session->Login(kind);
}

void AccountSync::Report(const std::string& what) { Analytics::LogEvent("account", what); }

void AccountSync::Dismiss() {
    AccountSync& flow = Flow();
    const bool isFirst = flow.firstLoginPending;
    if (isFirst || flow.retryPending) {
        // Remembered so that a later sign-in can be reported with its day.
        flow.dismissedPending = true;
        (isFirst ? flow.firstLoginPending : flow.retryPending) = false;
        flow.Report(isFirst ? "dismissed" : "dismissed_again");
    }
    if (flow.restoreRequested) flow.Tell(&AccountSyncListener::OnSyncFinished);
    Close();
}

void AccountSync::Close() {
    AccountSync& flow = Flow();
    // A restore has no call waiting for it. Otherwise 0 tells the waiting call that nobody signed
    // in.
    if (flow.restoreRequested) flow.SetState(Ended);
    else flow.Finish(0);
}

void AccountSync::Cancel() {
    // Only a mark: StepWait sees it in the next frame and sets SignedOut, and answers that come
    // later are dropped.
    Flow().cancelled = true;
    Flow().session->SetLoggedIn(false);
}

// Fetching the game.
void AccountSync::RestoreArchive() {
    AccountSync& flow = Flow();
    flow.restoreRequested = true;
    if (!flow.session->IsLoggedIn()) {
        // No state is set here. RefreshState uses this later to choose between NoAccount and
        // SignedOut.
        flow.noStoredAccount = flow.session->IsAccountEmpty();
        return;
    }
    if (!flow.session->IsTokenGood()) return flow.SetState(SignedOut);
    if (Application::IsOnline()) return flow.Fetch();
    flow.SetState(Waiting);
    const auto giveUp = [&flow] {
        if (!flow.busy) return;  // so has he
        flow.Tell(&AccountSyncListener::OnSyncFailed);
        flow.SetState(SignedOut);
    };
    PerFrameCallbacker::AddTimer({}, giveUp, false, 1);
}

void AccountSync::Fetch() {
    cancelled = false;
    // A fetch shows for at least the shortest wait. An answer that comes sooner is kept for
    // StepWait; one that comes later finds ended set and is handled at once.
    wait = std::make_shared<Wait>();
    SetState(Fetching);
    const auto running = wait;
    PerFrameCallbacker::StartTask(PerFrameCallbacker::get_Instance(), "account restore",
                                  [=, this] { return wait == running && StepWait(*running); });
    const auto take = [=, this](int code, const std::string& text) {
        if (cancelled || wait != running) return;
        running->answer = {code, text};
        if (running->ended) OnFetched(code, text);
    };
    const auto takeOrRetry = [=, this](int code, const std::string& text) {
        // One more try when offline. It answers to take directly, so a second failure counts.
        if (code == UserSession::Offline && !cancelled && wait == running) session->SyncArchive(take, false);
        else take(code, text);
    };
    session->SyncArchive(takeOrRetry, false);
}

bool AccountSync::StepWait(Wait& running) {
    running.remaining -= stepOfWait;
    // Cancelling beats an answer that is already there. With no answer yet, the state turns to
    // Waiting and the fetch goes on.
    if (!cancelled && running.remaining > 0) return true;
    running.ended = true;
    if (cancelled) SetState(SignedOut);
    else if (running.answer) OnFetched(running.answer->first, running.answer->second);
    else SetState(Waiting);
    return false;
}

void AccountSync::OnFetched(int code, const std::string& text) {
    if (code != UserSession::Ready) {
        Tell(&AccountSyncListener::OnSyncFailed);
        return SetState(SignedOut);
    }
    // What is left is an answer without a usable game, so the flow tells the player and ends.
    if (Apply(text)) return;
    Tell(&AccountSyncListener::OnNoArchive);
    Tell(&AccountSyncListener::OnSyncFinished);
    SetState(Ended);
}

// From here on nothing is saved: the running game would write over what has come in. It ends, and the next one reads it.
bool AccountSync::Apply(const std::string& archive) {
    // False leaves the state alone, and the caller decides what follows. After true the flow stays
    // in Restored, still busy, and the caller must not end it.
    if (archive.empty() || !CloudSaveManager::ApplyDownloadedSave(archive).success) return false;
    UserSession::PersistAll(true);
    SetState(Restored);
    return true;
}

void AccountSync::RefreshState() { Flow().SetState(Flow().noStoredAccount ? NoAccount : SignedOut); }

void AccountSync::CheckAndSync(Completion done, bool allowRestore) {
    AccountSync& flow = Flow();
    flow.restoreRequested = flow.noStoredAccount = false;
    // With allowRestore, a game that came in is applied and a missing sign-in opens the panel;
    // done gets what is left over. Without it, done gets each result.
    const auto take = [=, &flow](int code, const std::string& text) {
        if (allowRestore && code == UserSession::Ready) flow.OnLoginResult(true, text, false);
        else if (allowRestore && IsLoginMissing(code)) flow.SetState(SignedOut);
        else if (done) done(code == UserSession::Ready);
    };
    // The two local checks come first, so the session is asked only when signed in and online.
    if (!flow.session->IsLoggedIn()) take(UserSession::NotLoggedIn, "");
    else if (!Application::IsOnline()) take(UserSession::Offline, "");
    else if (allowRestore) flow.session->SyncArchive(take, flow.session->IsAccountEmpty());
    else flow.session->CheckReady(take);
}

// Signing in.
void AccountSync::OnLoginResult(bool success, const std::string& text, bool fromEvent) {
    if (!success) {
        Tell(&AccountSyncListener::OnLoginFailed);
        SetState(restoreRequested && noStoredAccount ? NoAccount : SignedOut);
    } else if (fromEvent) {
        // A sign-in by button brings no game along, so it is fetched first. In the last branch the
        // text already is the game.
        const auto take = [this](int code, const std::string& archive) { OnSignInArchive(code != 0, archive, true); };
        session->SyncArchive(take, accountWasEmpty);
    } else {
        OnSignInArchive(false, text, false);
    }
}

void AccountSync::ReportLogin() {
    const std::string kind = fmt::format("_kind_{}", loginKind);
    // The first sign-in and one after a failure are reported under different names, and the mark
    // is then cleared, so each is reported once. Day index 3 and kind 2 after a dismissal also
    // give signed_in_on_day_3_kind_2.
    if (firstLoginPending) Report("signed_in" + kind);
    else if (retryPending) Report("signed_in_later" + kind);
    (firstLoginPending ? firstLoginPending : retryPending) = false;
    if (!dismissedPending) return;
    dismissedPending = false;
    Report(fmt::format("signed_in_on_day_{}{}", Analytics::GetDayIndex(), kind));
}

void AccountSync::FailSignIn() {
    session->SetLoggedIn(false);
    Tell(&AccountSyncListener::OnLoginFailed);
    RefreshState();
}

void AccountSync::OnSignInArchive(bool failed, const std::string& archive, bool quiet) {
    if (failed) {
        if (firstLoginPending) {
            // The mark moves from first to retry, so a later success is reported as a later one.
            firstLoginPending = false;
            retryPending = true;
            Report(fmt::format("failed_kind_{}", loginKind));
        }
        if (restoreRequested) return FailSignIn();
        Tell(&AccountSyncListener::OnNoArchive);
        // Above 0 the waiting call is repeated: the game couldn't be fetched, but the sign-in
        // stands.
        return Finish(1);
    }
    ReportLogin();
    if (Apply(archive)) return;
    // In a restore, a game that is there but can't be applied is a failure, while an empty one
    // just ends the flow.
    if (restoreRequested && !archive.empty()) return FailSignIn();
    if (quiet) Tell(&AccountSyncListener::OnNoArchive);
    if (!restoreRequested) return Finish(archive.empty() ? 2 : 1);
    Tell(&AccountSyncListener::OnSyncFinished);
    SetState(Ended);
}

// Calls that need a sign-in.
void AccountSync::RequireLogin(Completion done) {
    AccountSync& flow = Flow();
    // With restoreRequested still set, Close would end the flow without telling done.
    flow.restoreRequested = flow.noStoredAccount = false;
    // Stored before the state changes, as that opens the panel, from which the flow can finish.
    flow.onFinished = std::move(done);
    flow.SetState(SignedOut);
}

void AccountSync::Request(const Value& record, std::function<void(const std::string&)> onSuccess,
                          std::function<void(int, const std::string&)> onFailure) {
    // After a sign-in the same request goes out again, from copies that the callbacks hold. If the
    // session is missing once more, he is asked once more.
    const auto again = [=](int result) {
        if (result > 0) Request(record, onSuccess, onFailure);
        else onFailure(loginNeeded, Localization::Get(Texts::signInNeeded));
    };
    const auto take = [=](int code, const std::string& answer) {
        if (code == UserSession::Ready) onSuccess(answer);
        else if (code == UserSession::Offline) onFailure(offline, answer);
        else if (IsLoginMissing(code)) RequireLogin(again);
        else onFailure(0, answer);
    };
    Flow().session->Request(record, take);
}

void AccountSync::Send(std::function<void(const Value::List*)> done) {
    const auto again = [=](int result) {
        if (result > 0) Send(done);
        else if (done) done(nullptr);
    };
    const auto take = [=](int code, const std::string&, const Value::List& list) {
        if (IsLoginMissing(code)) RequireLogin(again);
        else if (done) done(code == UserSession::Ready ? &list : nullptr);
    };
    Flow().session->QueryList(take);
}
