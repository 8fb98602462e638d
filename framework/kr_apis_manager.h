#pragma once

#include "framework/json.h"
#include "framework/web_view_vc.h"

namespace Brindlekit {

// Data reports: events, and who sends them.
struct KREvent {
    std::string event_key = {}, event_value = {}, event_value_remark = {};
    Json labels = Json::object();
};

struct KRAdInfo {  // where the player has the game from
    std::string mediasource = {}, campaign = {}, campaignid = {}, installtime = {}, adsetid = {}, ad = {}, adid = {};
    Json af_data = Json::object();
};

// Fields by their names on the wire. Null ones are left out.
using KRContext = Json;

struct KRDataReportInfo {
    std::vector<KREvent> events = {};
    std::string magic_tag = "log";
    KRContext context = {};
    Json af_data = {};
};

class BRINDLEKIT KRApisManagerDelegate {
public:
    virtual ~KRApisManagerDelegate() = default;
    virtual void requestSucessedWithMethodName(const std::string& /*method*/, const std::string& /*json*/) {}
    virtual void requestFailWithMethodName(const std::string& /*method*/, const std::string& /*error*/) {}
    virtual void webviewDidOpen() {}
    virtual void webviewDidClose() {}
};

// The publisher's web API. Each call returns at once; the delegate hears the answer under the name of the method:
// configSyncWithAppVer that of "ConfigSync". What lacks a game id or a login is told as "LoginStatus", and not sent.
class BRINDLEKIT KRApisManager : public WebViewDelegate, public std::enable_shared_from_this<KRApisManager> {
public:
    static KRApisManager& sharedManager();

    void initSDKWithGameID(const Text& gameID, const Text& signStr, Flag isDebug);
    void initSDKWithGameID(const Text& gameID, const Text& signStr, const Text& baseUrl);

    void checkGameParamWithFbID(const std::string& fbID, const std::string& admobId, const std::string& adIds,
                                const std::string& umengId);
    void getActivitiesWithChannel(const std::string& channel, const std::string& language);
    void getGameAnoncementsWithChannel(const std::string& channel, const std::string& version,
                                       const std::string& language);
    void configSyncWithAppVer(const std::string& appVer, int lastVer);
    void configServerinfo();
    void feedbackSubmitWithAppVer(const std::string& appVer, const std::string& message, const std::string& contact,
                                  const std::string& documentInfo);
    void userLoginWithMarkId(const std::string& markId, int type, const std::string& name, const std::string& iconUrl);
    void userSyncWithArchive(const std::string& archive, int archiveVersion);
    void userSyncStream() {}  // there is nothing that it could do
    void userHeartbeat();
    void userLeaderboard();
    void userUploadScoreWithScore(int score, const std::string& info, const std::string& rankingId);
    void userGetUserRankWithRankingId(const std::string& rankingId);
    void loginQueryUserState();
    void gamekeyinfoUploadWithInfoJson(const std::string& json);
    void getAllGoods();
    void addExtraData(const std::string& content);

    void dataReportWithEventName(const std::string& name, const std::string& value, const std::string& remark,
                                 const Json& labels = Json::object());
    void dataReportWithEventsArray(const std::vector<KREvent>& events);
    void configAFConversionDataWithadInfo(const std::optional<KRAdInfo>& info);

    static void addNotEmptyValue(const Text& value, const std::string& key, Json& toDic);
    Text getUserId() const { return userID; }
    void openWebViewVcWithLoadUrl(const std::string& loadUrl, const std::string& returnUrl);
    Text macAddress() const;  // of the wireless network
    void networkChange();     // from now on, reports know what the network has become
    void webviewDidOpen() override;
    void webviewDidClose() override;

    std::weak_ptr<KRApisManagerDelegate> delegate;
    // Hears every answer as well: its code, method and text, or the error.
    std::function<void(int code, const std::string& method, const Text& json, const std::optional<Error>&)>
        apiCallBackBlock;
    Text gameID, baseUrl, baseGameLogUrl, userID, token;
    Json af_dataDic;
    bool isGuest = false;
    KRContext& context();  // made when the first report needs it, and kept

private:
    struct Endpoint;
    std::string GameApi() const;
    Text ClientUserId() const;
    std::optional<Json> addCustomKeyValueWithDic(Json fields, const Endpoint& endpoint);
    void Call(const Endpoint& endpoint, Json fields);
    void postWithUrl(const std::string& address, const Json& parameters, Endpoint endpoint);
    void Answered(const Endpoint& endpoint, const Json& response, const std::string& text);
    void Fail(const Endpoint& endpoint, int code, const std::string& message, const Text& text, const Error& error);
    std::string KeyOf(const Endpoint& endpoint) const;
    static std::optional<Json> getDecryptDicWithDesStr(const Json& data, const std::string& key);
    void LoggedIn(const Json& data);
    void KeepUserState(const Json& data);
    void Report(const KRDataReportInfo& report);

    KRContext kept;
};

BRINDLEKIT std::string geterrorMsgStrByCode(int code);  // "错误的签名" for 4003

}
