#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "engine/system/input.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/game_data_manager.h"
#include "game/run/level_controller.h"
#include "game/services/ads/remote_config.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/skill_gained_panel.h"
#include "game/ui/popups/run/chest_event_panel.h"
#include "game/ui/popups/run/drop_choice_panel.h"
#include "game/ui/popups/run/health_altar_panel.h"
#include "game/ui/popups/run/names.h"
#include "game/ui/popups/run/room_reward_panel.h"
#include "game/ui/popups/run/skill_card_panel.h"
#include "game/ui/popups/run/wheel_panels.h"
#include "game/ui/popups/services/ad_show.h"
#include "game/ui/popups/shop/home_activity_banner.h"
#include "game/ui/toast.h"
#include "tests/test_world.h"

namespace {
class EventPanelsTest : public testing::Test {
protected:
    EventPanelsTest() {
        world.Run(0.02s);
        GameDataManager::AddGems(100, false);
    }

    // What the stranger has, by its row in tables/room_events.json.
    template <class Panel>
    Panel& Meet(int event) {
        run.eventId = event;
        run.Meet(RoomReward::Stranger);
        world.Run(0.3s);
        return world.The<Panel>();
    }
    std::size_t Gained() const { return ItemEffects::get_Instance().ownedIds.size() + skills.skills.Count(); }

    TestWorld world{"scenes/run.json"};
    LevelController& run = LevelController::get_Instance();
    PlayerSkillSet& skills = PlayerSkillSet::get_Instance();
};
}

TEST_F(EventPanelsTest, AnAltarTakesHealthForTheRestOfTheRun) {
    const int before = Hero().maxHp;
    auto& altar = Meet<HealthAltarPanel>(6);
    EXPECT_EQ(altar.cost, RoundToInt(0.2 * Hero().stats.maxHpBase));
    altar.OnAcceptClick();
    EXPECT_EQ(Hero().maxHp, before - altar.cost);
    EXPECT_TRUE(ItemEffects::HasItem(501)) << "the first one has a spare life";
    EXPECT_EQ(run.met, RoomReward::None);
    ItemEffects::Remove(501);
    Meet<HealthAltarPanel>(6);
    EXPECT_NE(run.goods.at(0).id, 501) << "only the first one";
}

// Pacts take a share of the health that he began with, however little is left.
TEST_F(EventPanelsTest, WhoHasPaidWithAllHisHealthGoesOn) {
    constexpr int emptyBag = 505, moreHealth = 20003;
    run.runValue = 10 - Hero().maxHp;
    Hero().RefreshHp();
    PlayerSkillSet::Add(emptyBag);
    EXPECT_EQ(Hero().maxHp, 1);
    EXPECT_EQ(Hero().hp, 1);
    world.Run(0.02s);
    world.Restart();
    Service<Scene>().Load("scenes/run.json");
    world.Run(0.1s);
    EXPECT_TRUE(PlayerSkillSet::Has(emptyBag)) << "the run goes on";
    EXPECT_EQ(Hero().hp, 1);
    ItemEffects::Apply(moreHealth, 79);
    EXPECT_EQ(Hero().maxHp, 80) << "he owes nothing";
    EXPECT_EQ(Hero().hp, 80);

    LevelController& again = LevelController::get_Instance();
    again.NextRoom();
    PlayerSkillSet::Add(Skills::painfulPower);
    Hero().OnAttackEvent(0);
    EXPECT_EQ(Hero().hp, 78) << "each attack takes 2 % of what he has today";
}

TEST_F(EventPanelsTest, OnlyTheFirstSkillIsFree) {
    Meet<ChestEventPanel>(9).Pick();
    EXPECT_EQ(GameDataManager::GetGems(), 100);
    PanelManager::PopAll();
    auto& second = Meet<ChestEventPanel>(9);
    world.Click(*second.content->Find("Buy/Card")->Get<Button>());
    EXPECT_TRUE(PanelManager::Top<HomeActivityBanner>());
    PanelManager::PopPanel();
    world.Click(*second.content->Find("Buy/Gems")->Get<Button>());
    EXPECT_EQ(GameDataManager::GetGems(), 90);
    EXPECT_EQ(skills.skills.Count(), 2u);
    Meet<ChestEventPanel>(3).Pick();  // a gift
    EXPECT_EQ(GameDataManager::GetGems(), 90);
}

TEST_F(EventPanelsTest, TheLastChestIsDoubledForGemsOrWithTheMonthCard) {
    const struct {
        const char* button;
        bool hasCard;
        int found, paid;
    } cases[] = {{"Take", false, 10, 0},
                 {"Free", false, 20, 0},  // the first one
                 {"Double/Gems", false, 20, 15},
                 {"Double/Card", false, 0, 0},
                 {"Free", true, 20, 0}};
    for (const auto& each : cases) {
        if (each.hasCard) ActivityCalendar::MarkClaimed(30);
        const auto before = GameDataManager::GetGems();
        Hero().gemsGained = 0;
        run.Meet(RoomReward::TreasureChest);
        world.Run(0.3s);
        const int coins = run.goods.at(0).count, foundBefore = Hero().experience.runCoins;
        GameObject& content = *PanelManager::Top()->content;
        EXPECT_NE(content.Find("Free")->IsActive(), content.Find("Double")->IsActive())
            << "nobody pays for what is free";
        world.Click(*content.Find(each.button)->Get<Button>());
        EXPECT_EQ(Hero().gemsGained, each.found) << each.button;
        EXPECT_EQ(Hero().experience.runCoins - foundBefore, coins * each.found / 10) << each.button;
        EXPECT_EQ(before - GameDataManager::GetGems(), each.paid) << each.button;
        EXPECT_EQ(bool(PanelManager::Top<HomeActivityBanner>()), each.found == 0) << each.button;
        while (PanelManager::PopPanel())
            ;
        world.Run(0.3s);
    }
}

TEST_F(EventPanelsTest, WhatIsSaidOfTheMonthCardCoversNothingOfThePanelBelow) {
    GameDataManager::AddGems(10'000, false);
    run.Meet(RoomReward::TreasureChest);
    const RectTransform& chest = *PanelManager::Top()->content->Get<RectTransform>();
    auto& card = PanelManager::PushPanel<HomeActivityBanner>(PanelId::MonthCard);
    world.Run(1s);
    card.Activate();
    for (int times = 0; times < 20; ++times, world.Run(0.1s))
        EXPECT_LT(world.The<Toast>().gameObject.Get<RectTransform>()->OnCanvas().max.y, chest.OnCanvas().min.y);
}

// At whatever frame the game is closed, the chest is doubled and paid, or neither.
TEST_F(EventPanelsTest, TheLastChestIsNeverPaidInVain) {
    SaveStore::Save(SaveKeys::chestDoubled, true);
    std::set<int> paid;
    for (int frames = 0; frames < 12; ++frames) {
        GameDataManager::AddGems(100 - GameDataManager::GetGems(), false);
        Hero().gemsGained = 0;
        LevelController::get_Instance().Meet(RoomReward::TreasureChest);
        world.Run(0.8s);
        const auto button = PanelManager::Top()->content->Find("Double/Gems")->Get<RectTransform>()->OnCanvas();
        const Vec2 middle = (button.min + button.max) / 2.0f;
        world.Play(fmt::format("press {} {}", middle.x, middle.y));
        Service<Input>().Touch(middle, false);
        for (int i = 0; i < frames; ++i) world.Run(0.02s);
        world.Restart();
        Service<Scene>().Load("scenes/run.json");
        world.Run(0.4s);
        if (PanelManager::Top()) BasePanel::CloseTop();
        const auto gems = static_cast<int>(GameDataManager::GetGems());
        EXPECT_EQ(Hero().gemsGained, gems == 85 ? 20 : 10) << frames;
        paid.insert(gems);
        world.Run(0.4s);
    }
    EXPECT_EQ(paid, (std::set{85, 100}));
}

// Whoever closes the game finds the same again, and what he has turned over stays so.
TEST_F(EventPanelsTest, WhatIsDrawnStaysDrawn) {
    const auto restart = [&] {
        world.Run(0.02s);
        world.Restart();
        Service<Random>() = Random(7);
        Service<Scene>().Load("scenes/run.json");
        world.Run(0.3s);
    };
    const auto goods = [] { return ToJson(LevelController::get_Instance().goods); };
    for (const int event : {1, 2, 3, 4, 5, 6, 9, 10, 0}) {
        LevelController::get_Instance().eventId = event;
        LevelController::get_Instance().Meet(event == 0 ? RoomReward::Charms : RoomReward::Stranger);
        const std::string before = goods();
        EXPECT_GT(before.size(), 10u) << event;
        restart();
        EXPECT_EQ(goods(), before) << event;
        EXPECT_TRUE(PanelManager::Top<EventPanel>()) << event;
        PanelManager::PopAll();
    }
    const auto meet = [&](int event) {
        LevelController::get_Instance().eventId = event;
        LevelController::get_Instance().Meet(RoomReward::Stranger);
        world.Run(0.3s);
    };
    meet(5);
    PanelManager::Top<SkillCardPanel>()->Pick(2);
    restart();
    EXPECT_TRUE(PanelManager::Top<SkillCardPanel>()->isTurned);
    EXPECT_EQ(PanelManager::Top<SkillCardPanel>()->picked, 2);
    PanelManager::PopAll();

    meet(1);
    PanelManager::Top<TreasureWheelPanel>()->Spin();
    const int sector = LevelController::get_Instance().picked;
    restart();
    EXPECT_FALSE(PanelManager::Top<TreasureWheelPanel>()->canSpin);
    world.Run(6.3s);  // at most, whatever it has drawn
    EXPECT_EQ(world.The<TreasureWheelPanel>().won, sector);
}

TEST_F(EventPanelsTest, SeveralGoodsArePaidTogether) {
    auto& goods = Meet<DropChoicePanel>(2);
    ASSERT_EQ(goods.slots.size(), 6u);
    goods.Confirm();
    EXPECT_EQ(Gained(), 0u) << "nothing was chosen";
    const int before = Hero().maxHp, price = goods.slots[0].price + goods.slots[4].price + 50;
    for (const int each : {0, 1, 4}) goods.ToggleSlot(each);
    EXPECT_EQ(goods.about, goods.slots[4].cell.about);
    goods.ToggleSlot(1);
    EXPECT_EQ(goods.health, price);
    goods.Confirm();
    EXPECT_EQ(Gained(), 2u);
    EXPECT_LE(Hero().maxHp, before - price + 200);  // what he has got may add some

    auto& gear = Meet<DropChoicePanel>(10);
    ASSERT_EQ(gear.slots.size(), 4u);
    GameDataManager::AddGems(-100, false);
    gear.ToggleSlot(0);
    world.Run(0.02s);
    EXPECT_TRUE(gear.gems.isDear);
    GameDataManager::AddGems(100, false);
    world.Run(0.02s);
    EXPECT_FALSE(gear.gems.isDear) << "he has bought some meanwhile";
    gear.Confirm();
    EXPECT_EQ(GameDataManager::GetGems(), 100 - gear.slots[0].price);
}

TEST_F(EventPanelsTest, ACardMayBeDeclinedUntilItIsTurned) {
    auto& cards = Meet<SkillCardPanel>(5);
    cards.Pick(1);
    cards.Pick(2);
    world.Run(1s);
    EXPECT_EQ(cards.picked, 1);
    EXPECT_EQ(cards.stage, SkillCardPanel::Stage::Good) << "the first one always is";
    cards.Confirm();
    EXPECT_TRUE(PlayerSkillSet::Has(Skills::blankCard));
    world.The<SkillGainedPanel>().Continue();
    PanelManager::PopAll();
    auto& others = Meet<SkillCardPanel>(5);
    others.Decline();
    others.Confirm();
    EXPECT_EQ(skills.skills.Count(), 1u);
}

TEST_F(EventPanelsTest, AWheelGivesWhatItShowsAndOnlyOnce) {
    auto& wheel = Meet<TreasureWheelPanel>(1);
    const std::size_t sectors = wheel.sectors.size();
    EXPECT_EQ(sectors, 8u);
    const int coins = Hero().experience.runCoins;
    wheel.Spin();
    wheel.Spin();
    world.Run(7s);
    ASSERT_GE(wheel.won, 0);
    const GameObject& cell = *wheel.content->Find("Ring")->Children().at(wheel.won);
    EXPECT_NEAR(ToEuler(cell.transform.Rotation()).z, 0, 1) << "what it gives is at the top";
    const RewardCell& won = wheel.sectors[wheel.won];
    const auto gems = GameDataManager::GetGems() - 100;
    EXPECT_EQ((Hero().experience.runCoins > coins) + (gems > 0) + Gained(), 1u) << won.name;
    EXPECT_NE(run.eventId, 1) << "a restart does not turn it again";
}

TEST_F(EventPanelsTest, AWheelThatNewerDataHaveEmptiedLetsHimGo) {
    const_cast<RoomEntryRow&>(DataTable<RoomEntryRow>::Need(1)).dropKinds.clear();
    Meet<TreasureWheelPanel>(1).Spin();
    world.Run(9s);
    EXPECT_FALSE(PanelManager::Top());
}

TEST_F(EventPanelsTest, AVideoTurnsTheWheelOnceMore) {
    auto& wheel = Meet<TreasureWheelPanel>(1);
    wheel.Spin();
    world.Run(9s);
    ASSERT_TRUE(wheel.isExtra);
    EXPECT_EQ(wheel.extraLeft, 5);
    wheel.Spin();
    world.Run(1s);
    EXPECT_FALSE(wheel.canSpin);
    EXPECT_EQ(run.met, RoomReward::Stranger) << "a restart gives back what was paid for";
    world.Run(8s);
    EXPECT_EQ(run.met, RoomReward::None);
    EXPECT_FALSE(PanelManager::Top<TreasureWheelPanel>());
}

TEST_F(EventPanelsTest, WhoWinsASkillMayTurnTheWheelAgain) {
    auto& wheel = Meet<TreasureWheelPanel>(1);
    run.picked = static_cast<int>(std::ranges::find(run.goods, LevelDrop::Skill, &LevelDrop::kind) - run.goods.begin());
    const int skill = run.goods.at(run.picked).id;
    wheel.Spin();
    world.Run(7s);
    EXPECT_TRUE(PlayerSkillSet::Has(skill)) << "it is his, even if he closes the game now";
    world.Run(2s);
    ASSERT_TRUE(PanelManager::Top<SkillGainedPanel>());
    PanelManager::Top<SkillGainedPanel>()->Continue();
    ASSERT_TRUE(PanelManager::Top<TreasureWheelPanel>());
    EXPECT_TRUE(wheel.isExtra && wheel.canSpin);
    BasePanel::CloseTop();
    EXPECT_EQ(run.met, RoomReward::None);
}

// A player without gems, who closes the video early, still gets on.
TEST(WheelVideo, IsNoTrap) {
    TestWorld world{Stage::Settings{.asset = "scenes/run.json", .withLibrary = true}};
    world.Run(2s);
    LevelController& run = LevelController::get_Instance();
    run.eventId = 1;
    run.Meet(RoomReward::Stranger);
    world.Run(0.3s);
    auto& wheel = world.The<TreasureWheelPanel>();
    wheel.Spin();
    const auto button = [&](const char* name) { return wheel.content->Find(name); };
    world.Run(1s);
    EXPECT_FALSE(button("Leave/Button")->IsActive());
    world.Run(9s);
    world.Click(*button("Spin")->Get<Button>());
    while (!world.Root().GetInChildren<AdShow>()) world.Run(0.02s);
    world.Run(3s);
    world.The<AdShow>().Close();
    world.Run(1s);
    EXPECT_TRUE(wheel.canSpin);
    world.Click(*button("Leave/Button")->Get<Button>());
    world.Run(1s);
    EXPECT_FALSE(Service<Clock>().isPaused);
    EXPECT_EQ(run.met, RoomReward::None);
}

TEST_F(EventPanelsTest, ACharmIsChosenBeforeItIsPaid) {
    RemoteConfig::Get(1)->mode = 0;  // no videos, so it costs gems
    run.Meet(RoomReward::Charms);
    world.Run(0.3s);
    auto& table = world.The<RoomRewardPanel>();
    ASSERT_EQ(table.charms.size(), 3u);
    table.OnChoicePicked(2);
    table.Buy();
    EXPECT_EQ(GameDataManager::GetGems(), 95);
    EXPECT_EQ(ItemEffects::get_Instance().ownedIds.size(), 1u);

    Hero().hp = 10;
    run.Meet(RoomReward::Teapot);
    world.Run(0.3s);
    table.Buy();
    EXPECT_EQ(GameDataManager::GetGems(), 65);
    EXPECT_GT(Hero().hp, 50);
}

TEST(CharmsVideo, PaysWhoeverWalksOnBeforeItBegins) {
    TestWorld world{Stage::Settings{.asset = "scenes/run.json", .withLibrary = true}};
    world.Run(2s);
    LevelController::get_Instance().Meet(RoomReward::Charms);
    world.Run(1s);
    const auto content = PanelManager::Top<RoomRewardPanel>()->content;
    for (const char* button : {"Accept", "Leave"}) world.Click(*content->Find(button)->Get<Button>());
    EXPECT_FALSE(PanelManager::Top());
    while (!world.Root().GetInChildren<AdShow>()) world.Run(0.02s);
    world.Run(15s);
    EXPECT_EQ(ItemEffects::get_Instance().ownedIds.size(), 1u);
}
