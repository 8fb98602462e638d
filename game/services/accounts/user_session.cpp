#include "game/services/accounts/user_session.h"
#include "engine/base/random.h"
#include "engine/system/application.h"
#include "game/framework/event_bus.h"
#include "game/save/save_archive.h"
#include "game/services/names.h"

static UserSession& Session() { return Service<UserSession>(); }

static void Call(const auto& answer, const auto&... values) {
    if (answer) answer(values...);
}

void UserSession::SetUp() {
    Service<LocalLogin>().loginFinished.Add({}, &OnLoginResult);
    PersistAll(false);
}

const LocalUser* UserSession::GetUserInfo() {
    const LocalUser& user = Session().user;
    return user.id.empty() ? nullptr : &user;
}

void UserSession::Login(int) {  // there is one kind
    if (std::exchange(Session().loginRunning, true)) return;
    if (Application::IsOnline()) LocalLogin::Login({});
    else OnLoginResult(false, "there is no network");
}

void UserSession::OnLoginResult(bool success, const std::string& message) {
    FinishLogin(success ? "the login is done" : message);
}

void UserSession::FinishLogin(const std::string& message) {
    LogNote("Session: " + message);
    Session().loginRunning = false;
    SetLoggedIn(false);
    Session().changed.Send(false, message);
    EventBus::Send(Events::sessionChanged);
}

void UserSession::PersistAll(bool reloadIndex) {
    UserSession& session = Session();
    const bool wasOn = SaveStore::SetSavingEnabled(true);
    if (reloadIndex) SaveStore::LoadIndex();
    session.token.Save();
    session.loggedIn.Save();
    session.user.Save();
    if (const LocalUser* user = GetUserInfo()) session.accountId = user->id;
    SaveStore::SetSavingEnabled(wasOn);
}

int UserSession::CodeNow() {
    if (!IsLoggedIn()) return NotLoggedIn;
    return Application::IsOnline() ? Ready : Offline;
}

void UserSession::CheckReady(Answer done) { Call(done, CodeNow(), ""); }

void UserSession::SyncArchive(Answer done, bool clearAccountId) {
    if (const int code = CodeNow(); code != Ready) return Call(done, code, "");
    const auto archive = SaveArchive::ExportAll();
    if (!archive || archive->empty()) return Call(done, Failed, "there is nothing to upload");
    Call(done, Failed, "the server keeps no saves");
    if (clearAccountId) Session().accountId = "";
}

void UserSession::Request(const Value&, Answer done) {
    const int code = CodeNow();
    Call(done, code == Ready ? Failed : code, code == Ready ? "the server has no such record" : "");
}

void UserSession::QueryList(ListAnswer done, const std::optional<Value>& item) {
    if (item) return Call(done, Ready, "one", Value::List{*item});
    const int code = CodeNow();
    Call(done, code, code == Ready ? "none" : "", Value::List());
}

void UserSession::QueryUnavailable(ListAnswer done) { Call(done, Failed, "this is not available", Value::List()); }

void UserSession::MakeRandomName(Answer done) {
    Call(done, Ready, "Player " + std::to_string(Service<Random>().Range(100000, 999999)));
}
