#include "engine/base/assets.h"
#include "engine/base/random.h"
#include "engine/system/application.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/services/ads/ad_service.h"
#include "game/services/ads/remote_config.h"
#include "game/services/sdk_bridge.h"
#include "game/services/sdk_callbacks.h"
#include "tests/test_world.h"

namespace {
// Ads come and go by themselves here, one frame after the other.
class AdRequestTest : public testing::Test {
protected:
    std::string Request(const std::string& occasion) {
        heard.clear();
        RemoteConfig::RunRequest(
            {.triggerName = occasion, .reason = "test"},
            [this](int code) { heard += "error " + std::to_string(code) + " "; },
            [this](bool on) { heard += on ? "busy " : "free "; }, [this] { heard += "prize "; });
        world.Run(4s);
        return heard;
    }
    auto Note(const std::string& name) {
        return [this, name](AdPlacement*, bool success) { heard += name + (success ? " yes " : " no "); };
    }
    TestWorld world;
    std::string heard;
};
}

TEST_F(AdRequestTest, EndsInOneAnswer) {
    EXPECT_EQ(Request("wheel"), "prize ");
    for (AdPlacement* each : RemoteConfig::Get(1)->placements) each->loaded = false;
    EXPECT_EQ(Request("wheel"), "busy free prize ") << "it has to be loaded first";
    EXPECT_EQ(Request("nothing"), "error 3 ");
    EXPECT_EQ(Request("startup"), "error 3 ");

    for (AdPlacement* each : RemoteConfig::Get(1)->placements) each->kind = 2, each->pollsReadiness = false;
    EXPECT_EQ(Request("wheel"), "error 2 ") << "a network that isn't there";
    Service<Application>().online = true;
    RemoteConfig::Get(1)->placements[0]->loaded = RemoteConfig::Get(1)->placements[1]->loaded = false;
    EXPECT_EQ(Request("wheel"), "busy error 1 free ");
    RemoteConfig::Get(1)->pageWaitSeconds = 1;
    EXPECT_EQ(Request("wheel"), "busy error 1 free ");
}

// Lists as a careless server may send them: any numbers, and places that share a unit.
TEST_F(AdRequestTest, EndsWithAnyList) {
    Service<Application>().online = true;
    Random random(7);
    const auto any = [&](std::initializer_list<int> numbers) {
        return numbers.begin()[random.Range(0, std::ssize(numbers))];
    };
    const auto number = [&] { return any({-1'000'000, -1, 0, 1, 2, 3, 1'000'000}); };
    for (int round = 0; round < 100; ++round) {
        const std::string list = fmt::format(
            R"({{ "1": {{ "mode": {}, "pageSize": {}, "waitSeconds": {}, "pageWaitSeconds": {}, "pageLimitAll": {},
                          "evaluateAfterResult": {}, "placementIds": [1, 2, {}] }} }})",
            any({1, 2, 3}), number(), any({-1, 0, 5}), any({-1, 0, 1}), any({0, 1}) == 1, any({0, 1}) == 1,
            any({0, 1, 2, 3}));
        std::string places;
        for (int id = 1; id <= 3; ++id)
            places += fmt::format(
                R"({}"{}": {{ "name": "video", "adUnitId": "unit_{}", "kind": {}, "pollsReadiness": {},
                              "retryWaitSeconds": {}, "expiryMinutes": {}, "pageLimited": {} }})",
                id == 1 ? "" : ", ", id, any({1, 2}), any({2, 3, 11}), any({0, 1}) == 1, number(), number(),
                any({0, 1}) == 1);
        Service<Assets>().Add("ads/lists.json", list);
        Service<Assets>().Add("ads/placements.json", "{ " + places + " }");
        RemoteConfig::Reload();
        for (AdPlacement* each : RemoteConfig::Get(1)->placements) AdService::CreateUnits(*each);
        Request("wheel");
        const auto isAnswered = [&] { return heard.find("prize") != heard.npos || heard.find("error") != heard.npos; };
        for (int more = 0; more < 15 && !isAnswered(); ++more) world.Run(4s);
        EXPECT_TRUE(isAnswered()) << round << ": " << heard << list << places;
    }
}

TEST_F(AdRequestTest, WhoeverIsToldMayAskForTheNextOne) {
    Request("wheel");
    heard.clear();
    std::string rewarded;
    Service<RemoteConfig>().onStep.Add({}, [&](RemoteConfig::Step step, const std::string& occasion, auto&&...) {
        if (step == RemoteConfig::Step::Rewarded) rewarded += occasion + " ";
    });
    RemoteConfig::ShowTrigger("wheel", "", [this](AdPlacement*, bool) {
        heard += "first ";
        RemoteConfig::ShowTrigger("revive", "", Note("second"));
    });
    RemoteConfig::ShowTrigger("energy", "", Note("meanwhile"));
    world.Run(2s);
    EXPECT_EQ(heard, "meanwhile no first second yes ");
    EXPECT_EQ(rewarded, "wheel revive ");
}

TEST_F(AdRequestTest, OnlyOneAdIsShownAtATime) {
    SdkBridge::LoadInterstitialAd();
    world.Run(2s);
    RemoteConfig::ShowTrigger("wheel", "", Note("video"));
    RemoteConfig::ShowTrigger("interstitial", "", Note("interstitial"));
    world.Run(1s);
    EXPECT_EQ(heard, "interstitial no video yes ");
    EXPECT_TRUE(RemoteConfig::get_Showing().empty());
}

TEST_F(AdRequestTest, AnInterstitialIsReadyFromItsLoadToItsEnd) {
    const auto isReady = [] { return RemoteConfig::SyncTrigger("interstitial", true); };
    EXPECT_FALSE(isReady());
    SdkBridge::LoadInterstitialAd();
    world.Run(0.1s);
    EXPECT_TRUE(isReady());
    RemoteConfig::ShowAdIfReady("interstitial", "", Note("shown"), true);
    world.Run(1s);
    EXPECT_EQ(heard, "shown yes ");
    EXPECT_FALSE(isReady());
}

TEST_F(AdRequestTest, AFailedShowEndsOnce) {
    Request("wheel");
    heard.clear();
    RemoteConfig::ShowTrigger("wheel", "", Note("video"));
    SdkCallbacks::Instance().rewardedVideoAdDidFailToPlayWithMsg("no picture");
    world.Run(1s);  // and what is told of its end comes too late
    EXPECT_EQ(heard, "video no ");
    EXPECT_EQ(Request("wheel"), "prize ");
}

TEST_F(AdRequestTest, WhatNobodyCanShowFails) {
    AdPlacement& place = *RemoteConfig::Get(1)->placements[0];
    Service<RemoteConfig>().adClosed.Add({}, [this](AdPlacement&, bool success) { heard += success ? "yes " : "no "; });
    for (const int kind : {1, 2, 3, 4, 7}) {
        place.kind = kind;
        AdService::CreateUnits(place);
        heard.clear();
        AdService::Show(place);
        world.Run(0.1s);
        EXPECT_EQ(heard, "no ") << kind;
    }
}

// Nobody serves these now. A command that is sent answers itself.
TEST_F(AdRequestTest, AnotherPlatformCouldShowThem) {
    AdKindRule rule(1);
    rule.Init();
    const AdPlacement& place = *RemoteConfig::Get(1)->placements[0];
    Service<RemoteConfig>().adClosed.Add({}, [this](AdPlacement&, bool success) { heard += success ? "yes " : "no "; });
    AdUnitBase& unit = rule.CreateObject<CommandAdUnit>(place.adUnitId);
    EXPECT_FALSE(rule.IsReady(place.format, place.adUnitId));
    unit.Load();
    EXPECT_TRUE(rule.IsReady(place.format, place.adUnitId));
    rule.Show(place.format, place.id, place.adUnitId);
    world.Run(0.1s);
    EXPECT_EQ(heard, "yes ");
    EXPECT_EQ(rule.GetPending(place.id), nullptr);
}

// Only where a list waits for that occasion; the game has none.
TEST_F(AdRequestTest, AnAdMayComeWhenTheGameIsBack) {
    int asked = 0;
    bool may = true;
    Service<RemoteConfig>().showGate = [&](AdPlacement*) { return ++asked, may; };
    Service<RemoteConfig>().adShown.Add({}, [this](AdPlacement& place) { heard += place.name + " "; });
    const auto comeBack = [&] {
        Service<Application>().SetPaused(true);
        Service<Application>().SetPaused(false);
        world.Run(1s);
    };
    comeBack();
    EXPECT_EQ(heard, "");
    const_cast<AdTrigger*>(RemoteConfig::GetByName("startup"))->listId = 2;
    SdkBridge::LoadInterstitialAd();
    world.Run(0.1s);
    may = false;
    comeBack();
    EXPECT_EQ(heard, "");
    may = true;
    comeBack();
    EXPECT_EQ(heard, "interstitial_1 ");
    RemoteConfig::SetAdsRemoved(false);
    const int before = asked;
    comeBack();
    EXPECT_EQ(asked, before);
}

TEST_F(AdRequestTest, TheAdOfTheStartMayComeALittleLater) {
    const_cast<AdTrigger*>(RemoteConfig::GetByName("startup"))->listId = 2;
    int shown = 0;
    Service<RemoteConfig>().adShown.Add({}, [&](auto&) { ++shown; });
    for (const auto& [delay, total] : {std::pair(4s, 0), {1s, 1}}) {
        Service<Application>().SetPaused(true);
        Service<Application>().SetPaused(false);
        world.Run(delay);
        SdkBridge::LoadInterstitialAd();
        world.Run(3s);
        EXPECT_EQ(shown, total) << delay.count();
    }
}
