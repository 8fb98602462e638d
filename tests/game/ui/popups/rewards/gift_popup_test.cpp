#include "game/ui/popups/rewards/gift_popup.h"
#include "game/progress/game_data_manager.h"
#include "game/ui/panel_manager.h"
#include "tests/test_world.h"

TEST(GiftPopup, GivesWhatItShows) {
    TestWorld world;
    auto& popup = PanelManager::PushPanel<GiftPopup>(PanelId::Gift);
    popup.gift = {{{}, RewardKind::Coins, 1, 500}, {{}, RewardKind::Item, 2, 3}};
    world.Run(0.2s);
    const Ref<GameObject> cells = popup.content->Find("Rewards");
    EXPECT_EQ(cells->Find("0/Count")->Get<Text>()->text, "500");
    EXPECT_EQ(cells->Find("1/Name")->Get<Text>()->text, "Silver thread");
    world.Click(*popup.content->Find("Claim")->Get<Button>());
    EXPECT_EQ(GameDataManager::get_Instance().GetCoins(), 500);
    EXPECT_EQ(GameDataManager::get_Instance().GetItemCount(3), 3);
}
