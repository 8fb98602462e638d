#include "game/online/reports/install_tracker.h"
#include "game/services/analytics.h"
#include "tests/game/online/online_world.h"

TEST(InstallTracker, TellsOfVideosAndReviewsOnceItIsRegistered) {
    OnlineWorld world;
    world.Connect(&AppSettingsRow::trackerUrl, "/tracker/");
    std::string& keys = const_cast<AppSettingsRow&>(App::GetSdkSettings()).trackerKey;
    std::size_t known = 0;
    const auto heard = [&] {  // since the last time
        world.Run(0.1s);
        std::string paths;
        for (; known < world.server.heard.size(); ++known) paths += world.server.heard[known].path.substr(9) + ' ';
        return paths;
    };
    const TrackerRegistration registration{.deviceId = "this one"};

    keys = "only one";
    InstallTracker::Register(registration);
    EXPECT_EQ(heard(), "");
    keys = "one|two";
    Analytics::OnAdEvent(AdFormat::RewardedVideo);
    EXPECT_EQ(heard(), "");
    InstallTracker::Register(registration);
    InstallTracker::Register(registration);
    EXPECT_EQ(heard(), "register session ");
    EXPECT_TRUE(InstallTracker::IsRegistered());
    Analytics::OnAdEvent(AdFormat::RewardedVideo);
    Analytics::OnAdRewardEvent(AdFormat::RewardedVideo, "wheel");
    App::RequestReview();
    EXPECT_EQ(heard(), "video_shown video_completed review ");
    EXPECT_EQ(world.server.heard.back().body, "device=this%20one&key=one&second_key=two&type=2");

    world.Restart();
    EXPECT_TRUE(InstallTracker::IsRegistered());
}
