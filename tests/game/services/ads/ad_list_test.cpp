#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/services/ads/ad_service.h"
#include "game/services/ads/remote_config.h"
#include "tests/test_world.h"

namespace {
// Five places that hold an ad each.
struct Places {
    Places(int mode, int pageSize, int shows) {
        list.mode = mode, list.pageSize = pageSize, list.shows = shows;
        for (AdPlacement& each : places) {
            each.id = static_cast<int>(&each - places) + 1;
            each.loaded = true;
            list.placements.push_back(&each);
        }
    }
    std::string Shown(int pages = 0, bool limitAll = false) {  // one after the other
        std::string order;
        while (AdPlacement* next = list.PickNext(pages, limitAll)) {
            order += std::to_string(next->id);
            next->loaded = false;
        }
        return order;
    }
    TestWorld world;
    AdPlacement places[5];
    AdPlacementList list;
};
}

TEST(AdList, PlacesTakeTurns) {
    const struct {
        int mode, pageSize, shows;
        const char* order;
    } cases[] = {{0, 2, 0, ""},      {1, 2, 3, "12345"}, {1, 0, 0, "12345"}, {2, 2, 3, "23451"},
                 {2, 2, 5, "12345"}, {3, 2, 1, "21435"}, {3, 3, 1, "23154"}, {9, 2, 1, "12345"}};
    for (const auto& each : cases)
        EXPECT_EQ(Places(each.mode, each.pageSize, each.shows).Shown(), each.order)
            << each.mode << " " << each.pageSize << " " << each.shows;
}

TEST(AdList, APlaceMayWaitForItsPage) {
    Places some(1, 2, 0);
    some.places[3].pageLimited = true;
    EXPECT_EQ(some.Shown(1), "1235");
    EXPECT_EQ(Places(1, 2, 0).Shown(1, true), "12");
    Places again(1, 2, 0);
    again.list.placements[4] = &again.places[0];  // it stands on the first page, too
    EXPECT_EQ(again.Shown(1, true), "12");
    EXPECT_EQ(again.list.GetPageCount(), 3);
}

namespace {
// The list of videos, whose ads the test itself loads: nobody serves them.
class AdLoadingTest : public testing::Test {
protected:
    AdLoadingTest() {
        for (const char* each : {"loaded_ads", "watched_ads"}) PerFrameCallbacker::RemoveFrameTask(each, true);
        for (AdPlacement* each : list.placements) each->pollsReadiness = false, each->kind = 2;
        AdService::CreateUnits(first);
    }
    TestWorld world;
    AdPlacementList& list = *RemoteConfig::Get(1);
    AdPlacement &first = *list.placements[0], &second = *list.placements[1];
};
}

TEST_F(AdLoadingTest, OldAdsAreNoAds) {
    first.expiryMinutes = 30;
    AdService::OnUnitLoadStarted(first.adUnitId);
    EXPECT_TRUE(first.HasFreshAd());
    Service<Clock>().date += 29 * 60;
    EXPECT_TRUE(first.HasFreshAd());
    Service<Clock>().date += 60;
    EXPECT_FALSE(first.HasFreshAd());

    first.pollsReadiness = true, first.kind = 11;  // whoever loads by himself knows best
    EXPECT_FALSE(first.RequestLoad(false));
    EXPECT_TRUE(first.HasFreshAd());
}

TEST_F(AdLoadingTest, AfterAFailureItWaits) {
    first.retryWaitSeconds = 20;
    second.adUnitId = first.adUnitId;  // so they share what they know
    AdService::OnUnitLoadFinished(first.adUnitId, true);
    EXPECT_FALSE(first.RequestLoad(false));
    Service<Clock>().date += 20;
    EXPECT_TRUE(first.RequestLoad(false));
    Service<Clock>().date = 2.2e9;  // in 2039
    AdService::OnUnitLoadFinished(first.adUnitId, true);
    EXPECT_FALSE(first.RequestLoad(false));
    Service<Clock>().date = 1.8e9;  // the machine has mended its date
    EXPECT_TRUE(first.RequestLoad(false));

    AdService::OnUnitLoadStarted(first.adUnitId);
    EXPECT_TRUE(second.HasFreshAd());
    RemoteConfig::ClearLoading(second);
    EXPECT_FALSE(first.HasFreshAd());
}

TEST_F(AdLoadingTest, NothingThatCannotBeLoadedKeepsAListWaiting) {
    for (const int kind : {1, 2, 3, 4, 7, 11}) {
        first.kind = kind, first.format = AdFormat::Interstitial;
        first.RequestLoad(true);
        EXPECT_FALSE(first.loading) << kind;
    }
}

TEST(AdConfiguration, EachListHasItsOwnCopyOfAPlace) {
    TestWorld world;
    Service<Assets>().Add("ads/lists.json", R"({ "1": { "mode": 1, "placementIds": [1, 2, 1, 0, 9] },
                                                 "2": { "mode": 1, "placementIds": [1] } })");
    RemoteConfig::Reload();
    std::vector<int> ids;
    for (const AdPlacement* each : RemoteConfig::Get(1)->placements) ids.push_back(each->id);
    EXPECT_EQ(ids, (std::vector{100, 200, 100, 0}));
    EXPECT_EQ(RemoteConfig::Get(2)->placements[0]->id, 101);
    EXPECT_EQ(RemoteConfig::GetPlacementsByUnitKey("video_1").size(), 2u);
    EXPECT_EQ(RemoteConfig::CountPagesToLoad("wheel", false), 1) << "the one that can't be used";
}

TEST(AdConfiguration, BoughtAdsStayAwayButVideosDoNot) {
    TestWorld world;
    RemoteConfig::SetAdsRemoved(false);
    EXPECT_FALSE(RemoteConfig::MayStart(*RemoteConfig::Get(2)));
    EXPECT_FALSE(RemoteConfig::SyncTrigger("interstitial", true));
    EXPECT_TRUE(RemoteConfig::AreVideosOn());
    RemoteConfig::ClearAdsRemoved();
    RemoteConfig::SetAdsRemoved(true);
    EXPECT_FALSE(RemoteConfig::AreVideosOn());
}
