#include "framework/kr_apis_manager.h"
#include "framework/core/border.h"
#include "framework/core/kit.h"
#include "framework/local_data_m.h"
#include "framework/platform/attribution.h"
#include "framework/platform/reachability.h"
#include "framework/toolkit.h"
#include "framework/tools_manager.h"
#include "framework/web/wire.h"

#include <fmt/format.h>

namespace Brindlekit {

KRApisManager& KRApisManager::sharedManager() { return Shared<KRApisManager>(); }

struct KRApisManager::Endpoint {
    const char *method, *path;
    bool needsToken = false;
    enum class Key { None, Secret, Token } decrypts = Key::None;  // with what its data is encrypted
    bool isSigned = true;
    std::string key = {};  // of this request: the player may log in anew before its answer comes
};

static constexpr int success = 200;

void KRApisManager::initSDKWithGameID(const Text& id, const Text& signStr, Flag isDebug) {
    initSDKWithGameID(id, signStr, Setting(isDebug ? "testGameApi" : "gameApi"));
    baseGameLogUrl = Setting(isDebug ? "testLogApi" : "logApi");
}

void KRApisManager::initSDKWithGameID(const Text& id, const Text& signStr, const Text& url) {
    gameID = id, baseUrl = url, baseGameLogUrl.reset();
    TheKit().gameSecret = signStr.value_or("");
    Shared<Reachability>().Start();
}

std::string KRApisManager::GameApi() const { return isEffective(baseUrl) ? *baseUrl : Setting("gameApi"); }

// The fields of every request. Without one that it needs it isn't sent.
std::optional<Json> KRApisManager::addCustomKeyValueWithDic(Json fields, const Endpoint& endpoint) {
    const char* missing = nullptr;
    if (!isEffective(gameID) || TheKit().gameSecret.empty()) missing = "GameId为空，请先初始化SDK";
    else if (endpoint.needsToken && !isEffective(token)) missing = "token失效，请重新登录";
    else if (endpoint.needsToken && !isEffective(userID)) missing = "userId缺失，请重新登录";
    if (missing) {
        Log(missing);
        Tell(delegate, &KRApisManagerDelegate::requestFailWithMethodName, std::string("LoginStatus"), std::string("0"));
        return {};
    }
    fields["nonce"] = NextNonce();
    fields["timestamp"] = std::chrono::duration_cast<std::chrono::seconds>(now().time_since_epoch()).count();
    fields["gameid"] = *gameID;
    if (endpoint.needsToken) fields["token"] = *token, fields["userid"] = *userID;
    return NetworkHelper::sortedDictionary(fields, TheKit().gameSecret);
}

void KRApisManager::Call(const Endpoint& endpoint, Json fields) {
    if (endpoint.isSigned) {
        auto complete = addCustomKeyValueWithDic(std::move(fields), endpoint);
        if (!complete) return;
        fields = std::move(*complete);
    }
    postWithUrl(GameApi() + endpoint.path, fields, endpoint);
}

void KRApisManager::postWithUrl(const std::string& address, const Json& parameters, Endpoint endpoint) {
    endpoint.key = KeyOf(endpoint);
    const auto unreadable = [this, endpoint](const Error& error) {
        LogFailure("请求失败，错误信息：", error);
        Fail(endpoint, error.code, error.description, {}, error);
    };
    const auto answered = [this, endpoint, unreadable](const Json& response, const std::string& text) {
        if (response.is_object()) Answered(endpoint, response, text);
        else unreadable(MakeError(WebFault::Unreadable, "the answer is no JSON object"));
    };
    AFClient::POST_Path(address, parameters, answered, unreadable);
}

void KRApisManager::Fail(const Endpoint& endpoint, int code, const std::string& message, const Text& text,
                         const Error& error) {
    const std::string told = *convertNSDictionaryToJsonString({{"Code", code}, {"Data", message}});
    Tell(delegate, &KRApisManagerDelegate::requestFailWithMethodName, std::string(endpoint.method), told);
    if (const auto call = apiCallBackBlock) Border("answer", [&] { call(code, endpoint.method, text, error); });
}

void KRApisManager::Answered(const Endpoint& endpoint, const Json& response, const std::string& text) {
    const int code = NumberIn(response, "code");
    if (code != success) {
        const std::string message = geterrorMsgStrByCode(code);
        Log(fmt::format("请求错误，错误Code：{}", code));
        Fail(endpoint, code, message, text,
             {.domain = message, .code = code, .info = {{"Code", code}, {"Data", message}}});
        return;
    }
    Json complete = response;
    const bool decrypts = endpoint.decrypts != Endpoint::Key::None;
    if (decrypts) {
        const auto data = getDecryptDicWithDesStr(response.value("data", Json()), endpoint.key);
        if (!data) {
            const Error error = MakeError(WebFault::Unreadable, "the answer cannot be decrypted");
            LogFailure("请求失败，错误信息：", error);
            Fail(endpoint, error.code, error.description, {}, error);
            return;
        }
        complete["data"] = *data;
    }
    const std::string method = endpoint.method, result = decrypts ? *convertNSDictionaryToJsonString(complete) : text;
    if (method == "LoginQueryUserState") KeepUserState(complete["data"]);
    if (method == "UserLogin") LoggedIn(complete.value("data", Json::object()));
    Tell(delegate, &KRApisManagerDelegate::requestSucessedWithMethodName, method, result);
    if (const auto call = apiCallBackBlock) Border("answer", [&] { call(code, method, result, {}); });
}

std::string KRApisManager::KeyOf(const Endpoint& endpoint) const {
    const std::string& secret = TheKit().gameSecret;
    const bool usesToken = endpoint.decrypts == Endpoint::Key::Token && token;
    return usesToken ? token->substr(0, 4) + secret.substr(0, 4) : secret.substr(0, 8);
}

std::optional<Json> KRApisManager::getDecryptDicWithDesStr(const Json& data, const std::string& key) {
    if (!data.is_string() || data.get<std::string>().empty()) return Json::object();
    return Decrypt(data, key);
}

void KRApisManager::LoggedIn(const Json& data) {
    userID = TextIn(data, "userid");
    token = TextIn(data, "tokenid");
    TheKit().defaults.Set("UserID", *userID);
    dataReportWithEventName("loginin", *userID, "登录成功");
}

void KRApisManager::KeepUserState(const Json& data) {
    if (NumberIn(data, "Isrealname")) {
        Log("当前用户已实名认证");
    } else {
        const auto escaped = [](const Text& text) { return jm_urlEncode(text.value_or("")); };
        openWebViewVcWithLoadUrl(fmt::format("{}/commonlogin/Idcheck?gameid={}&userid={}&token={}", GameApi(),
                                             escaped(gameID), escaped(userID), escaped(token)),
                                 GameApi() + "/commonlogin/Idcheckcpl");
    }
    LocalDataM& state = LocalDataM::sharedM();
    for (const auto& [key, value] : {std::pair("Isrealname", &state.isrealname),
                                     {"Isadult", &state.isadult},
                                     {"Canbuy", &state.canbuy},
                                     {"TimelimitMins", &state.timelimitMins},
                                     {"Islimithour", &state.islimithour},
                                     {"Moneylimit", &state.moneylimit},
                                     {"Moneylimittotal", &state.moneylimittotal}})
        *value = data.is_object() ? data.value(key, Json()) : Json();
}

std::string geterrorMsgStrByCode(int code) {
    static constexpr const char* messages[] = {
        "错误的随机数", "错误的时间",   "错误的签名",   "错误的游戏",           "错误的授权",     "错误的订单",
        "错误的标识",   "用户登录异常", "服务器维护中", "验证码错误或者已过期", "实名制验证失败", "登陆奖励领取失败"};
    return code > 4000 && code <= 4012 ? messages[code - 4001] : "错误请求";
}

void KRApisManager::addNotEmptyValue(const Text& value, const std::string& key, Json& toDic) {
    if (isEffective(value)) toDic[key] = *value;
}

// Pages.
void KRApisManager::openWebViewVcWithLoadUrl(const std::string& loadUrl, const std::string& returnUrl) {
    WebViewVC::Present(loadUrl, "", weak_from_this(), returnUrl);
}
void KRApisManager::webviewDidOpen() { Tell(delegate, &KRApisManagerDelegate::webviewDidOpen); }
void KRApisManager::webviewDidClose() { Tell(delegate, &KRApisManagerDelegate::webviewDidClose); }

// The endpoints.

void KRApisManager::checkGameParamWithFbID(const std::string& fbID, const std::string& admobId,
                                           const std::string& adIds, const std::string& umengId) {
    const Json device = Unitls::getDeviceInfo();
    postWithUrl(Setting("checkParameter"),
                {{"Gameid", gameID.value_or("")},
                 {"package_name", device["AppBundleId"]},
                 {"fb_id", fbID},
                 {"admob_id", admobId},
                 {"ad_ids", adIds},
                 {"umeng_id", umengId},
                 {"sdk_version", sdkVersion}},
                {"CheckParameter", ""});
}

void KRApisManager::getActivitiesWithChannel(const std::string& channel, const std::string& language) {
    Call({"GetActivitiesWithChannel", "/api/Activity/GetActivitiesWithChannel", false, Endpoint::Key::Secret},
         {{"channel", channel}, {"language", language}});
}

void KRApisManager::getGameAnoncementsWithChannel(const std::string& channel, const std::string& version,
                                                  const std::string& language) {
    Call({"GameAnoncementsWithChannel", "/api/Anoncement/GameAnoncementsWithChannel", false, Endpoint::Key::Secret},
         {{"channel", channel}, {"version", version}, {"language", language}});
}

void KRApisManager::configSyncWithAppVer(const std::string& appVer, int lastVer) {
    Call({"ConfigSync", "/api/Config/Sync", false, Endpoint::Key::Secret}, {{"appVer", appVer}, {"lastVer", lastVer}});
}

void KRApisManager::configServerinfo() {
    Call({"Serverinfo", "/api/Config/Serverinfo", false, Endpoint::Key::Token}, Json::object());
}

void KRApisManager::feedbackSubmitWithAppVer(const std::string& appVer, const std::string& message,
                                             const std::string& contact, const std::string& documentInfo) {
    Call({"FeedbackSubmit", "/api/Feedback/Submit"}, {{"appVer", appVer},
                                                      {"msg", message},
                                                      {"contact", contact},
                                                      {"documentinfo", documentInfo},
                                                      {"device", Unitls::iPhoneType()},
                                                      {"countryCode", TheKit().options.country},
                                                      {"clientuserid", *ClientUserId()}});
}

void KRApisManager::userLoginWithMarkId(const std::string& markId, int type, const std::string& name,
                                        const std::string& iconUrl) {
    Call({"UserLogin", "/api/User/Login"}, {{"markid", markId}, {"type", type}, {"name", name}, {"icon", iconUrl}});
}

void KRApisManager::userSyncWithArchive(const std::string& archive, int archiveVersion) {
    Call({"UserSync", "/api/User/Sync", true, Endpoint::Key::Token},
         {{"archive", archive}, {"archiveVersion", archiveVersion}});
}

void KRApisManager::userHeartbeat() { Call({"UserHeartbeat", "/api/User/Heartbeat", true}, Json::object()); }
void KRApisManager::userLeaderboard() { Call({"UserLeaderboard", "/api/User/Leaderboard", true}, Json::object()); }

void KRApisManager::userUploadScoreWithScore(int score, const std::string& info, const std::string& rankingId) {
    Call({"UserUploadScore", "/api/User/UploadScore", true},
         {{"score", score}, {"info", info}, {"rankingid", rankingId}});
}

void KRApisManager::userGetUserRankWithRankingId(const std::string& rankingId) {
    Call({"UserGetUserRank", "/api/User/GetUserRank", true}, {{"rankingid", rankingId}});
}

void KRApisManager::loginQueryUserState() {
    Call({"LoginQueryUserState", "/api/Login/QueryUserState", true, Endpoint::Key::Token}, Json::object());
}

void KRApisManager::gamekeyinfoUploadWithInfoJson(const std::string& json) {
    std::string text;
    const Json info = convertJsonStringToNSDictionary(json).value_or(Json());
    for (const auto& [key, value] : info.items())
        text += fmt::format("{}{}={}", text.empty() ? "" : "&", jm_urlEncode(key),
                            value.is_string() ? jm_urlEncode(value) : TextOf(value));
    Call({"GamekeyinfoUpload", "/api/Gamekeyinfo/Upload", true}, {{"infodata", text}});
}

void KRApisManager::getAllGoods() {
    Call({"GetGoodsList", "/api/Goods/List", false, Endpoint::Key::Token}, Json::object());
}

void KRApisManager::addExtraData(const std::string& content) {
    Call({"AddExtraData", "/api/Feedback/AddExtraData"}, {{"content", content}, {"clientuserid", *ClientUserId()}});
}

Text KRApisManager::ClientUserId() const {
    if (isEffective(userID)) return userID;
    const std::string id = Shared<Attribution>().DeviceId();
    return id.empty() ? Unitls::getDeviceIDFA().value_or("") : id;
}

// Data reports.
KRContext& KRApisManager::context() {
    if (!kept.is_null()) return kept;
    const Json device = Unitls::getDeviceInfo();
    const auto pixels = [&](const char* key) { return fmt::format("{:g}", device[key].get<double>()); };
    kept = {{"device_id", device["UUID"]},
            {"region", device["LocalizedModel"]},
            {"access", Unitls::getCurrentNetworkState()},
            {"os_version", device["SystemVersion"]},
            {"device_model", device["SysDeviceName"]},
            {"resolution", pixels("ScaleScreenWidth") + "*" + pixels("ScaleScreenHeight")},
            {"timezone", Unitls::getLocalTimeZoneWithNeedGTM(false)},
            {"timezone_name", Unitls::getLocalTimeZoneName()},
            {"carrier", device["CarrierName"]},
            {"sdk_version", sdkVersion},
            {"display_name", device["AppName"]},
            {"sdk_type", "lg_sdk"},
            {"mac_path", Unitls::getDevMacAddress()},
            {"channel", "App Store"},
            {"account_type", isGuest ? "guest" : "account"},
            {"os", "iOS"},
            {"openud_id", ""},
            {"package", device["AppBundleId"]},
            {"language", device["UseingLanguage"]},
            {"app_version", device["AppCurVersion"]},
            {"imei", ""},
            {"oaid", ""},
            {"google_ad_id", ""},
            {"android_id", ""}};
    return kept;
}

void KRApisManager::dataReportWithEventName(const std::string& name, const std::string& value,
                                            const std::string& remark, const Json& labels) {
    KRContext& about = context();
    const auto set = [&](const char* key, const Text& text) { about[key] = text ? Json(*text) : Json(); };
    const std::string id = Shared<Attribution>().DeviceId();
    set("user_id", userID);
    set("game_id", gameID);
    set("af_id", id.empty() ? Text() : Text(id));
    set("idfa", Unitls::getDeviceIDFA());
    about["is_adult"] = LocalDataM::sharedM().isadult;
    Report({.events = {{name, value, remark, labels}}, .af_data = af_dataDic});
}

void KRApisManager::dataReportWithEventsArray(const std::vector<KREvent>& events) { Report({.events = events}); }

void KRApisManager::Report(const KRDataReportInfo& report) {
    context()["access"] = Unitls::getCurrentNetworkState();
    Json events = Json::array(), about = context();
    for (const KREvent& each : report.events)
        events.push_back({{"event_key", each.event_key},
                          {"event_value", each.event_value},
                          {"event_value_remark", each.event_value_remark},
                          {"labels", each.labels}});
    for (auto each = about.begin(); each != about.end();) each = each->is_null() ? about.erase(each) : std::next(each);
    Json body = {{"events", events}, {"magic_tag", report.magic_tag}, {"context", about}};
    if (!report.af_data.is_null()) body["af_data"] = report.af_data;
    const std::string base = isEffective(baseGameLogUrl) ? *baseGameLogUrl : Setting("logApi");
    postWithUrl(base + "/api/app/DataReport/DataReport", body, {"DataReport", ""});
}

void KRApisManager::configAFConversionDataWithadInfo(const std::optional<KRAdInfo>& info) {
    if (!info) return;
    for (const auto& [key, value] : {std::pair("mediasource", &info->mediasource),
                                     {"campaign", &info->campaign},
                                     {"campaignid", &info->campaignid},
                                     {"installtime", &info->installtime},
                                     {"adsetid", &info->adsetid},
                                     {"ad", &info->ad},
                                     {"adid", &info->adid}})
        context()[key] = *value;
    af_dataDic = info->af_data;
}

Text KRApisManager::macAddress() const { return Shared<Reachability>().AccessPoint(); }

void KRApisManager::networkChange() {
    Shared<Reachability>().onChange = [this] {
        context()["access"] = Unitls::getCurrentNetworkState();
        Log("网络为：" + context()["access"].get<std::string>());
    };
}

}
