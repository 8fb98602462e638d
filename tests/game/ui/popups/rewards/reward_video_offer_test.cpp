#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/progress/game_data_manager.h"
#include "game/run/game_root.h"
#include "game/services/ads/remote_config.h"
#include "tests/test_world.h"

TEST(RewardVideoOffer, CostsWhatItsButtonSays) {
    TestWorld world("scenes/gallery.json");
    RemoteConfig::Get(1)->mode = 0;  // no videos, so it costs gems
    int taken = 0;
    const auto take = [&] { RewardVideoOffer::Start({}, "task_again", [&] { ++taken; }); };
    auto& button = world.The<RewardOfferButton>();
    const auto label = [&] { return button.gameObject.Find("Cost/Free"); };

    GameDataManager::AddGems(19, false);
    take();
    take();
    EXPECT_EQ(taken, 1);
    EXPECT_EQ(GameDataManager::GetGems(), 9);
    world.Run(0.1s);
    EXPECT_EQ(button.gameObject.Find("Cost/Price/Count")->Get<Text>()->text, "10");
    EXPECT_FALSE(label()->IsActive());
    EXPECT_EQ(RewardVideoOffer::GetCost("hero_trial"), 5);

    RemoteConfig::SetAdsRemoved(false);
    take();
    EXPECT_EQ(taken, 2);
    EXPECT_EQ(GameDataManager::GetGems(), 9);
    world.Run(0.1s);
    EXPECT_EQ(label()->Get<Text>()->text, "Free");
}
