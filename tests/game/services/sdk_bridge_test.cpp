#include "game/services/sdk_bridge.h"
#include "engine/scene/messages.h"
#include "game/services/native/adapter.h"
#include "game/services/native/plug_in.h"
#include "game/services/sdk_callbacks.h"
#include "game/services/sdk_json.h"
#include "game/services/sdk_services_local.h"
#include "game/services/sdk_settings.h"
#include "tests/game/online/online_world.h"

// Gives an empty Value when the text is no object or lacks the key, so a caller needs no check of
// its own.
static Value FieldOf(const std::string& json, const char* key) {
    const Value all = SdkJson::Deserialize(json);
    const Value* field = all.Get<Value::Map>() ? all.Get<Value::Map>()->Find(key) : nullptr;
    return field ? *field : Value();
}

TEST(SdkBridge, SettingsReachTheLibraryAsTheyAre) {
    TestWorld world;
    EXPECT_EQ(SdkBridge::BuildAdUnitsJson(),
              R"({"bannerIds":["banner_1","banner_2"],"interstIds":["interstitial_1","interstitial_2"],)"
              R"("videoIds":["video_1","video_2"],"rewardedInterstitiaIds":["mixed_1","mixed_2"],)"
              R"("openIds":["open_1","open_2"]})");
    // The settings are handed out as const; the cast changes the very object that GetChannel
    // reads.
    auto& settings = const_cast<SdkSettings&>(*SdkSettingsAsset::Load());
    // A name is passed on with its blanks, but one that is empty or made of blanks alone gives way
    // to "desktop".
    for (const auto& [channel, used] : {std::pair(" a ", " a "), {"   ", "desktop"}, {"", "desktop"}}) {
        settings.umengChannel = channel;
        EXPECT_EQ(SdkBridge::GetChannel(), used);
    }
}

TEST(SdkBridge, TextsOfTheLibraryBelongToTheGame) {
    TestWorld world{Stage::Settings{.withLibrary = true}};
    // The text is allocated for the caller, who must release it with free, and only after the last
    // look at it.
    char* info = PlugIn::_GetDeviceInfo();
    EXPECT_TRUE(SdkJson::Deserialize(info).Get<Value::Map>());
    std::free(info);
    char* advertising = PlugIn::_GetDeviceIDFA();  // not allowed, but a text
    EXPECT_STREQ(advertising, "");
    std::free(advertising);
    EXPECT_EQ(CopyCString(nullptr), nullptr);
    EXPECT_FALSE(SdkBridge::GetDeviceSystomVersion().empty());
}

// Whatever its headers offer can be called, and most of the toolkit needs no library that runs.
TEST(Brindlekit, HasAToolkitForAnybody) {
    // If the library ran here, the checks below would not show that the toolkit works without it.
    ASSERT_FALSE(Brindlekit::IsRunning());
    EXPECT_EQ(Brindlekit::geterrorMsgStrByCode(4003), "错误的签名");
    // This second lies in the middle of January 2027, so the year is the same in every time zone.
    EXPECT_EQ(Brindlekit::AdModel{.adLoadedTime = 1'800'000'000}.adLoadedTimeStr().substr(0, 5), "2027-");
    EXPECT_TRUE(Brindlekit::dw_isToday(Brindlekit::now()));
    EXPECT_FALSE(Brindlekit::dw_compareSmallDate(Brindlekit::now(), Brindlekit::now(), 1));
    EXPECT_FALSE(Brindlekit::jm_hexStringConvertToBytesData("x"));
    EXPECT_FALSE(Brindlekit::convertNSDictionaryToJsonString(nullptr));
    // A text that is no JSON still gives a result, unlike the null dictionary above.
    EXPECT_TRUE(Brindlekit::convertJsonStringToNSDictionary("no json"));
}

TEST(SdkBridge, BannersHaveSevenPlaces) {
    TestWorld world{Stage::Settings{.withLibrary = true}};
    const struct {
        const char* place;
        int height;
        Brindlekit::Rectangle frame;
    } cases[] = {{"TopLeft", 50, {0, 20, 320, 50}},       {"TopCenter", 60, {20, 20, 320, 50}},
                 {"TopRight", 90, {40, 20, 320, 90}},     {"Centered", 250, {20, 195, 320, 250}},
                 {"BottomLeft", 280, {0, 360, 320, 280}}, {"BottomCenter", 50, {20, 590, 320, 50}},
                 {"BottomRight", -1, {40, 590, 320, 50}}, {"Middle", 50, {0, 0, 0, 0}}};
    for (const auto& [place, height, wanted] : cases) {
        const Brindlekit::Rectangle frame = BrindlekitUnityAdapter::BannerFrame(place, height);
        EXPECT_EQ(std::tie(frame.x, frame.y, frame.width, frame.height),
                  std::tie(wanted.x, wanted.y, wanted.width, wanted.height))
            << place;
    }
}

TEST(SdkCallbacks, MessagesBecomeSignals) {
    TestWorld world;
    SdkCallbacks& callbacks = SdkCallbacks::Instance();
    std::string heard;
    callbacks.OnRewardedVideoAdShouldReward.Add({}, [&](auto& first, auto& second, float count) {
        heard += first + second + std::to_string(int(count)) + " ";
    });
    callbacks.OnBannerDidFailToLoad.Add({}, [&](auto& first, auto& second) { heard += first + second + " "; });
    callbacks.OnRewardedVideoStates.Add({}, [&](const std::vector<RewardedVideoState>& states) {
        heard += std::to_string(states.size()) + ":";
        for (const RewardedVideoState& each : states) heard += each.first + each.second + each.third;
        heard += " ";
    });
    SdkServicesCallbacks::Instance().OnUserLogin.Add({}, [&](auto& json) { heard += json; });
    // Two message names can lead to the same signal, an older and a newer spelling side by side.
    // States come either as an object, where {"a": true} becomes one state "a" with "true", or as
    // a list of objects, where a null message counts as empty text. An empty list still sends the
    // signal, with no states.
    for (const auto& [message, payload] :
         {std::pair("rewardedVideoAdShouldReward", ""),
          {"OnVideoRewarded", "ignored"},
          {"bannerDidFailToLoadWithMsg", "none"},
          {"OnBannerLoadFailed", "again"},
          {"hasRewardedVideo", R"({"a": true})"},
          {"hasRewardedVideo",
           R"([{"id": "b", "state": "s", "message": null}, {"id": "c", "state": "", "message": "m"}])"},
          {"hasRewardedVideo", "[]"}})
        Messages::Post(SdkCallbacks::name, message, payload);
    Messages::Post(SdkServicesCallbacks::name, "UserLogin", R"({"Code": 4003, "Data": "é"})");
    world.Run(0.1s);
    // The login answer must arrive letter for letter, with its blanks and the unescaped é, so it
    // isn't parsed and written anew on the way.
    EXPECT_EQ(heard,
              "1 OnVideoRewarded1 none again 1:atrue 2:bscm 0: "
              R"({"Code": 4003, "Data": "é"})");

    // A null message was fine, but a missing state is an error, and it is told in the log.
    Messages::Post(SdkCallbacks::name, "hasRewardedVideo", R"([{"id": "b"}])");
    world.Run(0.1s);
    EXPECT_NE(world.Log().find("a state without state"), std::string::npos);
}

TEST(SdkServicesLocal, AnswersAsTheLibraryWould) {
    // Status 1 becomes code 200 and status 2 becomes 4000, while another number such as 3 is
    // passed on as it is.
    EXPECT_EQ(SdkServicesLocal::BuildResponse(1, "abc"), R"({"Code":200,"Data":"abc"})");
    EXPECT_EQ(SdkServicesLocal::BuildResponse(2, "e"), R"({"Code":4000,"Data":"e"})");
    EXPECT_EQ(SdkServicesLocal::BuildResponse(3, true), R"({"Code":3,"Data":true})");

    OnlineWorld world;
    std::string codes;
    SdkServicesCallbacks& callbacks = SdkServicesCallbacks::Instance();
    const auto note = [&](const std::string& json) { codes += std::to_string(FieldOf(json, "Code").As<int>()) + " "; };
    for (auto* each : {&callbacks.OnUserLogin, &callbacks.OnUserUploadScore, &callbacks.OnServerinfo})
        each->Add({}, note);
    // The world runs after each request, so the codes stand in the order of the questions. The
    // exchange empties the list for the next round.
    const auto ask = [&] {
        SdkBridge::UserLoginWithMarkId("me", 0, "Me", nullptr);
        world.Run(0.2s);
        SdkBridge::UserUploadScoreWithScore(12, "", "endless");
        world.Run(0.2s);
        return std::exchange(codes, "");
    };
    EXPECT_EQ(ask(), "4000 4000 ") << "there is no server";
    world.Connect(&AppSettingsRow::gameServerUrl, "");
    EXPECT_EQ(ask(), "200 200 ");
    // The server information answers 4000 even with the server connected that has just taken a
    // login and a score.
    SdkBridge::ConfigServerInfo();
    world.Run(0.2s);
    EXPECT_EQ(codes, "4000 ");
}
