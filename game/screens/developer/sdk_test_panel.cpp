#include "game/screens/developer/sdk_test_panel.h"
#include "engine/base/log.h"
#include "engine/picture/drawing.h"
#include "engine/picture/pictures.h"
#include "engine/system/application.h"
#include "game/data/program/app.h"
#include "game/data/tables/localization.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/services/analytics.h"
#include "game/services/native/app_controller.h"
#include "game/services/native_bridge.h"
#include "game/services/sdk_callbacks.h"
#include "game/ui/option_list_popup.h"

#include <fmt/format.h>

#include <algorithm>
#include <span>

namespace {
struct Try {
    const char* label;
    void (*run)(SdkTestPanel& panel);
};
}

static constexpr auto save = "test", ranking = "endless";  // never the player's own save and scores

static std::string Screenshot() { return Application::PersistentPath() + "/screenshot.png"; }

static void ShareScreenshot(SdkTestPanel&) {
    PerFrameCallbacker::Post([] {
        Service<Drawing>().Save(Screenshot());
        SdkBridge::ShareImageToFacebookGamingWithImagePath(Screenshot(), "");
    });
}

static NativeBridge::Callback ShowReply(SdkTestPanel& panel) {
    return [&panel](int code, const std::string& text) { panel.AddLog(fmt::format("reply {} {}", code, text)); };
}

static const Try services[] = {
    {"Load app-open ad", [](auto&) { SdkBridge::LoadAppOpenAd(); }},
    {"App-open ad", [](auto&) { SdkBridge::ShowAppOpenAd(); }},
    {"Load mixed ad", [](auto&) { SdkBridge::LoadRewardedInterstitialAd(); }},
    {"Mixed ad", [](auto&) { SdkBridge::ShowRewardedInterstitialAd(); }},
    {"Load video", [](auto&) { SdkBridge::LoadRewardedVideoAd(); }},
    {"Video",
     [](auto& panel) {
         if (!SdkBridge::HasRewardedVideo()) panel.AddLog("no video is ready");
         SdkBridge::ShowRewardedVideoAd();
     }},
    {"Load interstitial", [](auto&) { SdkBridge::LoadInterstitialAd(); }},
    {"Interstitial", [](auto&) { SdkBridge::ShowInterstitialAd(); }},
    {"Banner", [](auto&) { SdkBridge::LoadAndShowBannerAdWithAdPostion(SdkBridge::BannerPosition::BottomCenter, 50); }},
    {"No banner", [](auto&) { SdkBridge::HideBannerAd(); }},
    {"Screenshot", ShareScreenshot},
    {"Game Center login", [](auto&) { SdkBridge::GameCenterLogin(); }},
    {"User login", [](auto&) { SdkBridge::UserLoginWithMarkId("test", 0, "test", "test"); }},
    {"Upload score", [](auto&) { SdkBridge::UserUploadScoreWithScore(10, "from the test panel", ranking); }},
    {"Ranking", [](auto&) { SdkBridge::UserGetUserRankWithRankingId(ranking); }},
    {"User heartbeat", [](auto&) { SdkBridge::UserHeartbeat(); }},
    {"News",
     [](auto&) {
         const std::string language = Localization::get_Language();
         SdkBridge::GetActivitiesWithChannel(SdkBridge::GetChannel(), language);
         SdkBridge::GetGameAnoncementsWithChannel(SdkBridge::GetChannel(), App::GetAppVersion(), language);
     }},
    {"Feedback", [](auto&) { SdkBridge::FeedBackSubmitWithMsg("A test", "test@localhost", "from the test panel"); }},
    {"Sync archive", [](auto&) { SdkBridge::UserSyncWithArchive("", 11); }},
    {"Sync settings", [](auto&) { SdkBridge::ConfigSyncWithAppVer(App::GetAppVersion(), 10); }},
    {"Server info", [](auto&) { SdkBridge::ConfigServerInfo(); }},
    {"Load game", [](auto&) { SdkBridge::DownloadOneSavedAcrive(save); }},
    {"Save games",
     [](auto&) {
         SdkBridge::UploadAcrive(save, "one");
         SdkBridge::UploadAcrive("test 2", "two");
         SdkBridge::UploadAcrive("test 3", "three");
     }},
    {"Delete game", [](auto&) { SdkBridge::DeleteOneSavedAcrive(save); }},
    {"Load all games", [](auto&) { SdkBridge::DownloadAllSavedAcrive(); }},
    {"Resolve conflict", [](auto&) { SdkBridge::ResolveConflictingSavedGames(save, "the newer one"); }},
    {"Open channel", [](auto& panel) { NativeBridge::OpenChannel(ShowReply(panel)); }},
    {"Short channel", [](auto& panel) { NativeBridge::OpenChannelShort(ShowReply(panel)); }},
    {"Close channel",
     [](auto& panel) {
         NativeBridge::CloseChannel();
         panel.AddLog(NativeBridge::IsChannelOpen() ? "it is open" : "it is closed");
     }},
    {"Native command", [](auto& panel) { NativeBridge::SendCommand(ShowReply(panel)); }},
};

static const Try others[] = {
    {"Notice in 5 s",
     [](auto&) { SdkBridge::SetLocalNoticeWithID(1, "Lumbrook", "The toadstools are awake again.", 5); }},
    {"Not that notice", [](auto&) { SdkBridge::CancleLocalNotificationWithID(1); }},
    {"No notices", [](auto&) { SdkBridge::CancleAllLocalNotification(); }},
    {"Share a text", [](auto&) { SdkBridge::ShareTextWithMsg("I am in the woods."); }},
    {"Share a link", [](auto&) { SdkBridge::ShareToFacebookWithUrl(""); }},
    {"Find friends", [](auto&) { SdkBridge::LaunchFacebookPlayerFinderDialog(); }},
    {"Apple sign-in", [](auto&) { SdkBridge::LoginUseAppleSign(); }},
    {"Facebook sign-in", [](auto&) { SdkBridge::LoginUseFacebook(); }},
    {"Facebook sign-out", [](auto&) { SdkBridge::FacebookLogOut(); }},
    {"A link", [](auto&) { QorvAppController().openURL("lumbrook://open?from=test"); }},
    {"Remote notice",
     [](auto&) { QorvAppController().didReceiveRemoteNotification(R"({"aps": {"alert": "Hello from afar"}})"); }},
    {"Scores", [](auto&) { SdkBridge::ShowSystomGameCenter(); }},
    {"Event", [](auto&) { Analytics::LogEvent("test", "from the test panel"); }},
    {"Network", [](auto& panel) { panel.AddLog(SdkBridge::GetCurrentNetworkState()); }},
    {"Device", [](auto& panel) { panel.AddLog(SdkBridge::GetDeviceInfo()); }},
    {"Keep a picture", [](auto&) { App::ShareScreenshot(); }},
    {"Native bridge",
     [](auto& panel) {
         NativeBridge::RequestStatus([&](int status) { panel.AddLog(fmt::format("status {}", status)); });
     }},
};

static Value::Map Parameters() {
    Value::Map parameters;
    parameters["from"] = "the test panel";
    return parameters;
}

// Events bring no answer. What each service hears stands in the terminal after the first button, and Escape three times.
static const Try events[] = {
    {"Log all events", [](auto&) { SdkBridge::IsDebug(true); }},
    {"Game's own event", [](auto&) { SdkBridge::CustomEventFixedName(Parameters()); }},
    {"Umeng event", [](auto&) { SdkBridge::UmengCustomEvent("test", Parameters()); }},
    {"Firebase event", [](auto&) { SdkBridge::FirebaseCustomEvent("test", Parameters()); }},
    {"AppsFlyer event", [](auto&) { SdkBridge::AppsFlyerCustomEvent("test", Parameters()); }},
    {"Facebook event",
     [](auto&) {
         SdkBridge::FacebookCustomEvent("test", Parameters());
         SdkBridge::FacebookCustomEvent("test", Parameters(), 1.5);
     }},
    {"Bonus",
     [](auto&) {
         SdkBridge::Bonus(50, 2);
         SdkBridge::Bonus("cookie", 3, 0.5, 2);
     }},
    {"Buy and use",
     [](auto&) {
         SdkBridge::BuyWithItem("cookie", 1, 0.5);
         SdkBridge::UseWithItem("cookie", 1, 0.5);
     }},
    {"Pay nothing",
     [](auto&) {
         SdkBridge::PayWithCash(0, "test");
         SdkBridge::PayWithCashCoin(0, 2, 50);
         SdkBridge::PayWithCashItem(0, 2, "cookie", 1, 0.5);
     }},
    {"Web page", [](auto&) { SdkBridge::ShowWebViewWithUrl("https://example.org/"); }},
    {"Other games", [](auto&) { SdkBridge::ShowGameRecommendWebView(); }},
    {"Forum", [](auto&) { SdkBridge::ShowForumWebViewVCWithGameIdUserId("lumbrook", "test"); }},
    {"Forum by e-mail", [](auto&) { SdkBridge::ShowForumWebViewVCWithGameIdEmail("lumbrook", "test@localhost"); }},
    {"Review", [](auto&) { SdkBridge::ShowSysReview(); }},
    {"Share a film",  // the last screenshot stands in for it
     [](auto&) { SdkBridge::ShareVideoToFacebookGamingWithImagePath(Screenshot(), ""); }},
    {"Save high score", [](auto&) { SdkBridge::SaveHighScore(save, 10); }},
    {"Load high score", [](auto&) { SdkBridge::DownLoadHighScoreWithTime(save, 2); }},
    {"One board", [](auto&) { SdkBridge::ShowSystomGameCenterWithLeaderboardId(save, 2); }},
    {"Key info", [](auto&) { SdkBridge::GamekeyinfoUploadWithInfoJson(Parameters()); }},
    {"Video by unit", [](auto&) { SdkBridge::ShowRewardedVideoAdWithID("video_2"); }},
    {"Banner above", [](auto&) { SdkBridge::LoadAndShowBannerAd(SdkBridge::BannerPosition::TopCenter); }},
    {"Identifiers",
     [](auto& panel) { panel.AddLog(SdkBridge::GetDeviceIDFV() + " ads: " + SdkBridge::GetDeviceIDFA()); }},
    {"Versions",
     [](auto& panel) {
         panel.AddLog(fmt::format("{} {} {}{}", SdkBridge::GetDeviceVersion(), SdkBridge::GetDeviceSystomVersion(),
                                  SdkBridge::GetCarrierName(), SdkBridge::IsAbnormityScreen() ? " notched" : ""));
     }},
};

void SdkTestPanel::Start() {
    backEnd = Service<SdkBridge>().backEnd;
    gameObject.GetInChildren<OptionListPopup>()->optionChosen.Add(
        this, [this](int, const std::string& label) { OnButtonClick(label); });
    Hear();
    SdkCallbacks::Instance().OnBannerDidReceiveTapEvent.Add(
        this, [](auto&) { SdkBridge::SetLocalNoticeWithID(1, "Lumbrook", "The banner was touched.", 1); });
    const Vec2 size = VisibleSize() * VisibleScale();
    LogNote(fmt::format("test: a window of {:.0f} x {:.0f} pixels, {:.3g} for a unit", size.x, size.y, VisibleScale()));
    SdkBridge::InitSdk();
    SdkBridge::LoadFeedbackViewControllerWithDataStr(Value());
}

// Every answer that there is.
void SdkTestPanel::Hear() {
    const auto hear = [this](auto& signal, const char* message) {
        signal.Add(this, [this, message](const auto& payload, auto&&...) { Answered(message, payload); });
    };
#define ANSWER(delegate, brings, message, signal, carries) hear(SdkCallbacks::Instance().signal, #message);
#define REPLY(message, signal) hear(SdkServicesCallbacks::Instance().signal, #message);
#include "game/services/native/answers.h"
}

void SdkTestPanel::Answered(const std::string& message, const std::string& payload) { AddLog(message + " " + payload); }

void SdkTestPanel::Answered(const std::string&, const std::vector<RewardedVideoState>& states) {
    std::string all = "videos:";
    for (const RewardedVideoState& each : states) {
        const bool isReady = SdkBridge::HasRewardedVideoWithID(each.first);
        all += fmt::format(" {} {}{}", each.first, each.second,
                           std::string(isReady ? "true" : "false") == each.second ? "" : "?");
    }
    if (std::exchange(knownStates, all) != all) AddLog(all);
}

// In one line, which may have come as several.
void SdkTestPanel::AddLog(std::string text) {
    static constexpr std::size_t longest = 80, most = 5;
    std::ranges::replace(text, '\n', ' ');
    const auto indents = std::ranges::unique(text, [](char one, char next) { return one == ' ' && next == ' '; });
    text.erase(indents.begin(), indents.end());
    if (text.size() > longest) {
        std::size_t end = longest;
        while ((text[end] & 0xC0) == 0x80) --end;  // within a character
        text = text.substr(0, end) + "…";
    }
    lines.push_back({text});
    if (lines.size() > most) lines.erase(lines.begin());
}

static std::span<const Try> OnPage(int page) {
    static constexpr std::span<const Try> pages[] = {services, others, events};
    return pages[page];
}

void SdkTestPanel::ShowButtons() {
    std::vector<std::string> labels;
    for (const Try& each : OnPage(page)) labels.emplace_back(each.label);
    const auto rows = static_cast<float>((labels.size() + 2) / 3);
    const Vec2 size = {680, rows * 72 + 16}, cell = {208, 56};
    static constexpr float top = 500;
    LogNote(fmt::format("test: a grid of {} x {}, with cells of {} x {}", size.x, size.y, cell.x, cell.y));
    gameObject.GetInChildren<OptionListPopup>()->Show({0, top - size.y / 2}, size, cell, labels);
}

void SdkTestPanel::OnButtonClick(const std::string& label) {
    LogNote("test: " + label);
    AddLog("> " + label);
    for (const Try& each : OnPage(page))
        if (each.label == label) each.run(*this);
}

void SdkTestPanel::Refresh() {
    if (std::exchange(shownPage, page) != page) ShowButtons();
    Service<SdkBridge>().backEnd = backEnd;
    counters = {{"Videos", Analytics::GetRewardedShown()},
                {"Interstitials", Analytics::GetInterstitialShown()},
                {"Videos watched", Analytics::GetSavedCount()},
                {"Interstitials watched", Analytics::GetInterstitialCompleted()},
                {"Videos today", Analytics::GetTodayCount()},
                {"Interstitials today", Analytics::GetInterstitialToday()},
                {"Days played", Analytics::GetDayIndex()},
                {"Days since the first", Analytics::GetDaysSinceFirst()},
                {"Starts", Analytics::GetSessionCount()},
                {"Minutes played", static_cast<int>(Analytics::GetPlayMinutes())}};
}
