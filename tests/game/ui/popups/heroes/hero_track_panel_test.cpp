#include "game/ui/popups/heroes/hero_track_panel.h"
#include "engine/ui/controls.h"
#include "game/progress/game_data_manager.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/reward_panels.h"
#include "tests/test_world.h"

namespace {
class HeroTrackPanelTest : public testing::Test {
protected:
    HeroTrackPanel& Open() {
        world.Root();
        HeroTrackPanel& panel = PanelManager::PushPanel<HeroTrackPanel>(PanelId::HeroTracks);
        world.Run(0.3s);
        return panel;
    }
    void Press(HeroTrackPanel& panel, const std::string& button) {
        world.Click(*panel.content->Find(button)->Get<Button>());
        world.Run(0.1s);
    }

    TestWorld world;
};
}

TEST_F(HeroTrackPanelTest, GivesEachStepOnceAndOpensWhereOneWaits) {
    GameDataManager::RaiseRecord(HeroId::Lamplighter, 33);
    for (int tier = 1; tier <= 4; ++tier) HeroTrackManager::ClaimTier(HeroId::Lamplighter, tier);
    const std::int64_t coins = GameDataManager::GetCoins();
    HeroTrackPanel& panel = Open();
    const RewardTrackView& track = panel.rows.at(HeroId::Lamplighter - 1);
    EXPECT_EQ(track.currentPage, 1);
    EXPECT_EQ(panel.rows.at(0).currentPage, 0);
    EXPECT_FALSE(panel.rows.at(0).hasNext);  // he is locked
    EXPECT_FLOAT_EQ(track.pages.at(1).items.at(1).progress, 0.3f);

    const std::string step = "Tracks/Items/1/Steps/Items/1/0";
    Press(panel, step);
    EXPECT_EQ(GameDataManager::GetCoins(), coins + 800);
    Press(panel, step);  // now it only tells what it was
    EXPECT_EQ(GameDataManager::GetCoins(), coins + 800);
    EXPECT_NE(PanelManager::Top().Get(), &panel);
}

TEST_F(HeroTrackPanelTest, NamesWhoLeadsInThisSeason) {
    GameDataManager::RaiseRecord(HeroId::Squire, 99);
    GameDataManager::get_Instance().heroTrackPoints.Value().Clear();
    EXPECT_EQ(Open().topRoom, 0);
    PanelManager::PopAll();
    GameDataManager::RaiseRecord(HeroId::Lamplighter, 7);
    const HeroTrackPanel& panel = Open();
    EXPECT_EQ(panel.topHero, HeroId::Lamplighter);
    EXPECT_EQ(panel.topRoom, 7);
}

TEST_F(HeroTrackPanelTest, ShowsWhatIsInAChest) {
    GameDataManager::RaiseRecord(HeroId::Lamplighter, 20);
    Press(Open(), "Tracks/Items/1/Steps/Items/0/3");
    EXPECT_EQ(PanelManager::Top<RewardPanel>()->rewards.size(), 1u);
}

TEST_F(HeroTrackPanelTest, GivesTheGemsOfTheDayOnce) {
    HeroTrackPanel& panel = Open();
    Press(panel, "Daily/Claim");
    EXPECT_EQ(GameDataManager::GetGems(), 0);
    HeroTrackManager::CountRun();
    world.Run(0.1s);
    Press(panel, "Daily/Claim");
    EXPECT_TRUE(panel.hasClaimed);
    panel.ClaimBonus();
    EXPECT_EQ(GameDataManager::GetGems(), 50);
}
