#include "game/services/sdk_services_local.h"
#include "engine/system/application.h"
#include "game/data/program/app.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/online/server/request_manager.h"
#include "game/services/sdk_callbacks.h"
#include "game/services/sdk_json.h"

std::string SdkServicesLocal::BuildResponse(int kind, const Value& data) {
    static constexpr int success = 200, failure = 4000;
    Value::Map response;
    response["Code"] = kind == RequestManager::Success ? success : kind == RequestManager::Failure ? failure : kind;
    response["Data"] = data;
    return SdkJson::Serialize(response);
}

// What comes back goes where the library's answer to the same question would have gone.
using Handler = void (SdkServicesCallbacks::*)(const std::string& payload);
static auto To(Handler handler) {
    return [handler](int kind, const std::string& text) {
        (SdkServicesCallbacks::Instance().*handler)(SdkServicesLocal::BuildResponse(kind, text));
    };
}

// The game's server has nothing to ask there.
static void Refuse(Handler handler) {
    PerFrameCallbacker::Post(
        [=] { To(handler)(RequestManager::Failure, "only the publisher's library can ask this"); });
}

void SdkServicesLocal::ConfigSyncWithAppVer(Text, int) {
    RequestManager::ConfigSync(To(&SdkServicesCallbacks::ConfigSync));
}
void SdkServicesLocal::ConfigServerInfo() { Refuse(&SdkServicesCallbacks::Serverinfo); }
void SdkServicesLocal::GamekeyinfoUploadWithInfoJson(Text) { Refuse(&SdkServicesCallbacks::GamekeyinfoUpload); }

void SdkServicesLocal::UserLoginWithMarkId(Text markId, int type, Text name, Text iconUrl) {
    RequestManager::Login(markId.OrEmpty(), type, name.OrEmpty(), iconUrl.OrEmpty(),
                          To(&SdkServicesCallbacks::UserLogin));
}
void SdkServicesLocal::UserSyncWithArchive(Text archive, int archiveVersion) {
    RequestManager::SyncArchive(archive.OrEmpty(), archiveVersion, To(&SdkServicesCallbacks::UserSync));
}
void SdkServicesLocal::UserHeartbeat() { RequestManager::Heartbeat(To(&SdkServicesCallbacks::UserHeartbeat)); }

void SdkServicesLocal::UserUploadScoreWithScore(int score, Text info, Text rankingId) {
    RequestManager::UploadScore(rankingId.OrEmpty(), score, info.OrEmpty(), [](bool success) {
        const int kind = success ? RequestManager::Success : RequestManager::Failure;
        SdkServicesCallbacks::Instance().UserUploadScore(BuildResponse(kind, success));
    });
}
void SdkServicesLocal::UserGetUserRankWithRankingId(Text rankingId) {
    RequestManager::GetUserRank(rankingId.OrEmpty(), To(&SdkServicesCallbacks::UserGetUserRank));
}

void SdkServicesLocal::GetActivitiesWithChannel(Text channel, Text language) {
    RequestManager::GetActivities(channel.OrEmpty(), language.OrEmpty(),
                                  To(&SdkServicesCallbacks::GetActivitiesWithChannel));
}
void SdkServicesLocal::GetGameAnoncementsWithChannel(Text channel, Text version, Text language) {
    RequestManager::GetAnnouncements(channel.OrEmpty(), version.OrEmpty(), language.OrEmpty(),
                                     To(&SdkServicesCallbacks::GameAnoncementsWithChannel));
}
void SdkServicesLocal::FeedBackSubmitWithMsg(Text message, Text contact, Text docInfo) {
    RequestManager::SubmitFeedback(message.OrEmpty(), contact.OrEmpty(), docInfo.OrEmpty(), App::GetAppVersion(),
                                   Application::DeviceModel(), App::GetCountryCode(),
                                   To(&SdkServicesCallbacks::FeedbackSubmit));
}
