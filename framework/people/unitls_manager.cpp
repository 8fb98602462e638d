#include "framework/unitls_manager.h"
#include "framework/core/border.h"
#include "framework/core/files.h"
#include "framework/core/kit.h"
#include "framework/core/web.h"
#include "framework/kr_apis_manager.h"
#include "framework/toolkit.h"
#include "framework/tools_manager.h"

#include <fmt/format.h>

namespace Brindlekit {

using Listener = UnitlsManagerDelegate;

UnitlsManager& UnitlsManager::shareM() { return Shared<UnitlsManager>(); }

static Json State(int state, const std::string& message) { return {{"state", state}, {"msg", message}}; }

// Pages.
bool UnitlsManager::Show(const std::string& address, const std::string& title) {
    return WebViewVC::Present(address, title, weak_from_this());
}
void UnitlsManager::webviewDidOpen() { Tell(delegate, &Listener::webviewDidOpen); }
void UnitlsManager::webviewDidClose() { Tell(delegate, &Listener::webviewDidClose); }

void UnitlsManager::loadShareWebViewVC() {
    const std::string game = TheKit().defaults.GetText("GameID").value_or("");
    Show(getBaseUrlFromUserDefaults().value_or("") + "/GameRecom/index?gameid=" + jm_urlEncode(game), "游戏推荐");
}

void UnitlsManager::loadForumWebViewVCWithGameId(const std::string& gameId, const std::string& userId,
                                                 const std::string& email) {
    constexpr auto plain = "-._~";
    std::string address = Setting("forum") + "/bbs/#/?game_id=" + Escaped(gameId, plain);
    if (!userId.empty()) address += "&userid=" + Escaped(userId, plain);
    if (!email.empty()) address += "&email=" + Escaped(email, plain);
    Show(address);
}

void UnitlsManager::loadFeedbackViewController() {
    const KRApisManager& api = KRApisManager::sharedManager();
    if (!isEffective(api.getUserId())) {
        const std::string reason = "显示失败，未获取到用户ID，请确认是否已调用登录接口";
        Log(reason);
        Tell(delegate, &Listener::showViewComplete, State(-1, reason));
        return;
    }
    const bool isShown = Show(fmt::format(
        "{}/pages/feedbackserve/feedbackserve.html?gameid={}&clientuserid={}&appver={}&device=iOS", Setting("gameApi"),
        jm_urlEncode(api.gameID.value_or("")), jm_urlEncode(*api.getUserId()), jm_urlEncode(TheKit().options.version)));
    Tell(delegate, &Listener::showViewComplete, isShown ? State(1, "显示反馈页面成功") : State(-1, "显示失败"));
}

void UnitlsManager::loadFeedbackViewControllerWithData(const std::string& data) {
    loadFeedbackViewController();
    KRApisManager& api = KRApisManager::sharedManager();
    if (isEffective(api.getUserId()) && !data.empty()) api.addExtraData(data);
}

void UnitlsManager::showOneWebViewWithUrlStr(const std::string& address) { Show(address); }

// The store.
bool UnitlsManager::hasStore() const { return !Setting("store").empty(); }
void UnitlsManager::gotoAppStoreWriteReviewWithAppId(const std::string& appId) {
    const std::string store = Setting("store");  // "https://store.example/app/"
    if (store.empty()) LogOnce("Brindlekit: no store is set");
    else Unitls::getRootViewController()->OpenAddress(store + jm_urlEncode(appId));
}
void UnitlsManager::showSysReview() { LogDebug("there is no prompt for a review here"); }

// Sharing.
static bool IsPicture(const std::string& file) {
    const std::string start = ReadWhole(file).value_or("").substr(0, 12);
    return start.starts_with("\x89PNG") || start.starts_with("\xFF\xD8\xFF") || start.starts_with("GIF8") ||
           start.ends_with("WEBP");
}

void UnitlsManager::ShowDialog(const ShareContent& content) {
    Unitls::getRootViewController()->Share(
        content, Once([this](ShareResult result) {
            const bool isDone = result == ShareResult::Completed;
            const std::string message = isDone ? "分享完成" : result == ShareResult::Failed ? "分享失败" : "分享取消";
            LogDebug("Korvane-" + message);
            Tell(delegate, &Listener::facebookShareComplete, State(isDone, message));
        }));
}

void UnitlsManager::shareToFacebookWithUrl(const std::string& address) { ShowDialog({.address = address}); }

// Whoever can't share yet signs in first.
void UnitlsManager::shareToFacebookWithUrl(const std::string& address, const std::string& imagePath) {
    dialog = {.address = address, .image = IsPicture(imagePath) ? imagePath : ""};
    if (Unitls::getRootViewController()->CanShare()) {
        ShowDialog(*dialog);
        return;
    }
    LoginManager& login = LoginManager::shareM();
    login.delegate = weak_from_this();
    login.loginUseFacebook();
}

void UnitlsManager::loginUseFacebookDidCompleteWithDic(const Json& result) {
    if (result["Code"] == 200 && dialog) ShowDialog(*dialog);
}

void UnitlsManager::shareImageToFacebookGamingWithImagePath(const std::string& imagePath, const std::string& caption) {
    if (!IsPicture(imagePath)) {
        Log("Korvane-Failed to upload Image:Image is nil");
        Tell(delegate, &Listener::facebookShareComplete, State(0, "分享图片到Gaming失败:图片为空"));
        return;
    }
    Unitls::getRootViewController()->Share(
        {.text = caption, .image = imagePath}, Once([this](ShareResult result) {
            const bool isDone = result == ShareResult::Completed;
            Tell(delegate, &Listener::facebookShareComplete,
                 State(isDone, isDone ? "分享图片到Gaming完成" : "分享图片到Gaming失败"));
        }));
}

void UnitlsManager::shareVideoToFacebookGamingWithVideoPath(const std::string& videoPath, const std::string& caption) {
    Unitls::getRootViewController()->Share({.text = caption, .video = videoPath}, Once([this](ShareResult result) {
                                               const bool isDone = result == ShareResult::Completed;
                                               Tell(delegate, &Listener::facebookShareUploadComplete,
                                                    isDone ? State(0, "0") : State(-1, "分享失败"));
                                           }));
}

void UnitlsManager::launchFacebookPlayerFinderDialog() {
    const std::string reason = "there are no other players to be found here";
    LogDebug("Korvane-Failed to launch Player Finder:" + reason);
    Tell(delegate, &Listener::facebookPlayerFinderComplete, State(-1, reason));
}

}
