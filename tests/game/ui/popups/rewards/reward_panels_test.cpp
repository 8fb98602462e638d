#include "engine/ui/controls.h"
#include "game/core/object_pool.h"
#include "game/framework/event_bus.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/item_ids.h"
#include "game/progress/reward_grant.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/fly_reward.h"
#include "game/ui/popups/rewards/item_tip.h"
#include "game/ui/popups/rewards/purse.h"
#include "game/ui/popups/rewards/reward_list_view.h"
#include "tests/test_world.h"

namespace {
class RewardPanelsTest : public testing::Test {
protected:
    RewardListView& OpenChest(const Rewards& rewards, int style = 0) {
        auto& chest = PanelManager::PushPanel<RewardListView>(PanelId::RewardReveal);
        chest.Build(rewards, style);
        world.Run(1.5s);
        return chest;
    }
    void Tap(GameObject& object) {
        world.Click(*object.Get<Button>());
        world.Run(0.5s);
    }
    std::size_t CountFlying() { return world.Root().GetAllInChildren<FlyReward>(false).size(); }

    TestWorld world{"scenes/gallery.json"};
    const Rewards coins = {{{}, RewardKind::Coins, 0, 500}};
};
}

TEST_F(RewardPanelsTest, AChestShowsOneRewardAfterTheOther) {
    RewardListView& chest = OpenChest(
        {{{}, RewardKind::Coins, 0, 500}, {{}, RewardKind::Equipment, 23, 1}, {{}, RewardKind::Special, 1003, 1}});
    const auto name = [&] { return chest.content->Find("Shown/Text/Name")->Get<Text>()->text; };
    EXPECT_EQ(name(), "Coins");
    EXPECT_EQ(chest.content->Find("Left/Text")->Get<Text>()->text, "2 more");
    EXPECT_EQ(world.Sounds(), "open chest reward ");
    Tap(chest.gameObject);
    EXPECT_EQ(name(), "Moth charm I");
    Tap(chest.gameObject);
    EXPECT_EQ(world.Sounds(), "reward_rare reward ");
    Tap(chest.gameObject);
    EXPECT_EQ(world.Sounds(), "cell cell cell ");
    EXPECT_EQ(chest.content->Find("All/Cells")->GetAllInChildren<Button>(false).size(), 3);
    Tap(chest.gameObject);  // too early
    EXPECT_TRUE(chest.gameObject.IsActive());
    world.Run(0.1s);
    Tap(chest.gameObject);
    EXPECT_FALSE(chest.gameObject.IsActive());
}

TEST_F(RewardPanelsTest, ATapWhileOneComesOutBringsTheNext) {
    const RewardListView& chest = OpenChest(Rewards(3, coins[0]));
    const auto tap = [&] { world.Play("tap 360 640; run 0.04"); };
    tap();
    tap();
    EXPECT_EQ(chest.left, 1);  // one by one
    world.Run(0.06s);
    EXPECT_EQ(chest.left, 0);
    tap();  // there is none after it
    world.Run(1s);
    EXPECT_EQ(chest.phase, RewardListView::Phase::Revealing);
}

TEST_F(RewardPanelsTest, ManyRewardsScrollAndOnlyThoseInViewFly) {
    RewardListView& chest = OpenChest(Rewards(24, {{}, RewardKind::Equipment, 1, 1}));
    for (int taps = 0; taps < 24; ++taps) Tap(chest.gameObject);
    world.Run(0.6s);
    world.Play("press 360 600; drag 360 1000 0.2; release; run 0.5");  // between two cells
    EXPECT_TRUE(chest.canvasGroup->interactable);
    world.Play("tap 360 100");
    EXPECT_FALSE(chest.canvasGroup->interactable);
    EXPECT_EQ(PanelManager::NoticeLayer().Children().size(), 16);
    const auto list = chest.content->GetInChildren<ScrollView>();
    EXPECT_GT(list->Offset().y, 0);
    OpenChest(coins);
    EXPECT_EQ(list->Offset().y, 0);
}

TEST_F(RewardPanelsTest, AnEmptyChestClosesAtOnce) {
    auto& chest = PanelManager::PushPanel<RewardListView>(PanelId::RewardReveal);
    chest.Build({}, 3);
    world.Run(0.02s);
    Tap(chest.gameObject);
    EXPECT_FALSE(chest.gameObject.IsActive());
}

TEST_F(RewardPanelsTest, ATapOnACellTellsWhatItIs) {
    const Rewards given = GrantRewards({{{}, RewardKind::Equipment, 33, 1}});
    auto& list = PanelManager::PushPanel<RewardListPanel>(PanelId::Gift);
    list.Show(given, "For you");
    world.Run(0.5s);
    Tap(*list.content->Find("Rewards/Items/0"));
    auto& tip = world.The<ItemTip>();
    EXPECT_EQ(tip.cell.name, "Ghost charm I");
    EXPECT_EQ(tip.cell.stats.size(), given[0].piece->affixes.size() + 1);
    Tap(tip.gameObject);
    EXPECT_FALSE(tip.gameObject.IsActive());
    EXPECT_TRUE(list.canvasGroup->interactable);
}

TEST_F(RewardPanelsTest, AListCanChangeWhileItIsOpen) {
    auto& list = PanelManager::PushPanel<RewardListPanel>(PanelId::Gift);
    for (const auto& [kind, name] : {std::pair(RewardKind::Coins, "Coins"), std::pair(RewardKind::Gems, "Gems")}) {
        list.Show({{{}, kind, 0, 5}}, "For you");
        world.Run(0.02s);
        EXPECT_EQ(list.cells[0].name, name);
    }
}

TEST_F(RewardPanelsTest, ALongListScrollsInsteadOfOutgrowingTheScreen) {
    auto& list = PanelManager::PushPanel<RewardListPanel>(PanelId::Gift);
    const ScrollView& view = *list.content->GetInChildren<ScrollView>();
    const struct {
        std::size_t rewards;
        bool scrolls;
        float height;  // at most
    } cases[] = {{4, false, 450}, {30, true, 1100}, {8, false, 600}};
    for (const auto& each : cases) {
        list.Show(Rewards(each.rewards, coins[0]), "For you");
        world.Run(0.1s);
        EXPECT_EQ(view.Room().y > 0, each.scrolls) << each.rewards;
        EXPECT_LT(list.content->Get<RectTransform>()->Size().y, each.height) << each.rewards;
    }
}

TEST_F(RewardPanelsTest, RewardsFlyToTheirCountersWhenAPanelCloses) {
    auto& list = PanelManager::PushPanel<RewardListPanel>(PanelId::RewardList);
    list.Show({coins[0], {{}, RewardKind::Equipment, 1, 1}}, "For you");
    world.Run(0.5s);
    world.Sounds();
    Tap(*list.content->Find("Take"));
    EXPECT_EQ(CountFlying(), 1);
    EXPECT_TRUE(PanelManager::NoticeLayer().Find("1"));  // the lantern itself, on its way to the bag
    world.Run(1s);
    EXPECT_EQ(world.Sounds(), "close flight item coin ");
    EXPECT_EQ(CountFlying(), 0);
    EXPECT_FALSE(PanelManager::NoticeLayer().Find("1"));
}

TEST_F(RewardPanelsTest, IconsFlyFromThePressedButtonWhileTheGameStandsStill) {
    PanelManager::PushPanel(PanelId::Plain);
    GameObject& chests = *world.Root().FindBelow("Chests");
    world.Press(*chests.Find("1")->Get<Button>());
    const Ref<RewardTarget> counter = RewardTarget::For(ItemIds::Gems);
    EventBus::Send(Events::flyReward, ItemIds::Gems, 4);
    auto& icons = world.The<FlyReward>();
    EXPECT_NEAR(glm::distance(icons.transform.Position(), chests.Find("1")->transform.Position()), 0, 0.1);
    world.Run(0.9s);
    const Vec3 first = icons.gameObject.Children()[0]->transform.Position();
    EXPECT_LT(glm::distance(first, counter->transform.Position()), 80);
    EXPECT_FALSE(icons.gameObject.Children()[4]->IsActiveSelf());
}

TEST(FlyReward, InAFightOnlyCoinsFlyToTheCoins) {
    TestWorld world;
    GameObject& hud = world.Spawn("prefabs/ui/battle_hud.json");
    EXPECT_EQ(RewardTarget::For(ItemIds::Coins)->gameObject.Parent(), hud.Find("Coins"));
    for (const int other : {ItemIds::Gems, ItemIds::Felt, ItemIds::None})
        EXPECT_EQ(RewardTarget::For(other)->gameObject.Parent(), hud.Find("Pause"));
}

TEST(FlyReward, NothingFliesWithoutACounter) {
    TestWorld world;
    GameDataManager::AddCoins(5, true);
    EXPECT_FALSE(world.Root().GetInChildren<FlyReward>());
}

TEST(Purse, CountsDownToTheLastMoment) {
    TestWorld world;
    world.Run(0.02s);
    Purse& purse = world.Add<Purse>();
    const auto left = [&] { return purse.Refresh(), purse.energySeconds; };
    EXPECT_EQ(left(), 0);
    GameDataManager::GetEnergy().TrySpend(20);
    GameDataManager::GetEnergy().SkipTime(719.5);
    EXPECT_EQ(left(), 1) << "0 looks as if it were full";
}

TEST(Purse, RunsUpAsCoinsLand) {
    TestWorld world("scenes/gallery.json");
    world.Run(0.1s);
    const Purse& purse = world.The<Purse>();
    GameDataManager::AddCoins(500, true);
    world.Run(0.9s);
    EXPECT_EQ(purse.coins, 0);
    std::int64_t before = 0;
    int steps = 0;
    for (int frame = 0; frame < 50; ++frame, before = purse.coins) {
        world.Run(0.02s);
        EXPECT_GE(purse.coins, before);
        steps += purse.coins > before;
    }
    EXPECT_GT(steps, 5);
    EXPECT_EQ(purse.coins, 500);
    GameDataManager::AddCoins(-100, false);
    world.Run(0.02s);
    EXPECT_EQ(purse.coins, 400);
    PanelManager::PushPanel<RewardListPanel>(PanelId::Gift).Show(GrantRewards({{{}, RewardKind::Coins, 0, 50}}), "");
    PanelManager::PushPanel(PanelId::ItemTip);  // he reads what it is
    world.Run(0.1s);
    EXPECT_EQ(purse.coins, 400);
}

TEST(RewardCells, EveryKindHasANameAndALook) {
    TestWorld world;
    const struct {
        RewardKind kind;
        int id;
        const char *name, *label, *ground;
    } cases[] = {
        {RewardKind::Coins, 0, "Coins", "2", "tile_0"},
        {RewardKind::Item, ItemIds::AnyMaterial, "Materials", "2", "tile_0"},
        {RewardKind::Item, ItemIds::Bead, "Glass bead", "2", "tile_0"},
        {RewardKind::Equipment, 141, "Dawn lantern II", "2", "tile_5"},
        {RewardKind::EquipmentCode, 16, "Brass boots I", "2", "tile_2"},
        {RewardKind::Special, 1001, "Last word", "", "token_berry"},
        {RewardKind::Privilege, 113, "The Stargazer", "", "tile_0"},
        {RewardKind::Privilege, 115, "Month card", "2", "token_leaf"},
        {RewardKind::Privilege, 123, "Gear, tier 3", "2", "tile_0"},
        {RewardKind::Privilege, 335, "Royal gear", "2", "tile_5"},
    };
    for (const auto& each : cases) {
        const RewardCell cell = CellsOf({{{}, each.kind, each.id, 2}})[0];
        EXPECT_EQ(cell.name, each.name);
        EXPECT_EQ(cell.label, each.label) << each.name;
        EXPECT_EQ(cell.ground, each.ground) << each.name;
        EXPECT_FALSE(cell.picture.empty() || cell.color.empty() || cell.about.empty() == cell.stats.empty())
            << each.name;
    }
}

TEST(ItemTip, TellsOfAbilitiesSkillsMaterialsAndGear) {
    TestWorld world;
    auto& tip = PanelManager::PushPanel<ItemTip>(PanelId::ItemTip);
    const auto told = [&](int id, ItemTip::Kind kind) {
        tip.ShowInfo(id, kind);
        world.Run(0.1s);
        return tip.cell.name + ": " + tip.cell.about;
    };
    EXPECT_EQ(told(1013, ItemTip::Kind::Ability), "Third blow: Every third blow hits 40% harder");
    EXPECT_EQ(told(502, ItemTip::Kind::Skill), "Loose laces: 25% more attack, but you stumble");
    EXPECT_EQ(told(ItemIds::Thread, ItemTip::Kind::Material), "Silver thread: Levels up rings.");
    GameDataManager::get_Instance().playerLevel = PlayerLevelState{.level = 12};
    EXPECT_EQ(told(23, ItemTip::Kind::Gear), "Moth charm II: ");
    EXPECT_EQ(world.Sounds(), "open click click click click ");
}
