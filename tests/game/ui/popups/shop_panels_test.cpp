#include "engine/ui/controls.h"
#include "game/combat/hero/names.h"
#include "game/combat/run/player_skill_set.h"
#include "game/data/player/regen_resource.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/item_ids.h"
#include "game/progress/shop/shop_chests.h"
#include "game/progress/shop/shop_products.h"
#include "game/progress/shop/timed_offer.h"
#include "game/screens/home/side_card.h"
#include "game/services/ads/remote_config.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/reward_list_view.h"
#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/ui/popups/shop/counter_badge.h"
#include "game/ui/popups/shop/home_activity_banner.h"
#include "game/ui/popups/shop/mode_tabs_view.h"
#include "game/ui/popups/shop/product_offer_panel.h"
#include "game/ui/popups/shop/shop_item_view.h"
#include "game/ui/popups/shop/shop_panel.h"
#include "game/ui/popups/shop/shortage.h"
#include "game/ui/toast.h"
#include "tests/game/skip_time.h"
#include "tests/test_world.h"

namespace {
class ShopPanels : public testing::Test {
protected:
    ShopPanels() { world.Run(0.1s); }
    void Press(const std::string& button) {  // of the top panel
        world.Click(*PanelManager::Top()->content->Find(button)->Get<Button>());
        world.Run(0.3s);
    }
    template <class Panel>
    Panel& Open(PanelId id) {
        PanelManager::PushPanel(id);
        world.Run(0.3s);
        return world.The<Panel>();
    }

    TestWorld world{"scenes/gallery.json"};
};
}

TEST_F(ShopPanels, AFreeChestOpensOnceAndThenHasToWait) {
    RemoteConfig::Get(1)->mode = 0;  // no videos, so it costs gems
    GameDataManager::AddGems(10, false);
    auto& shop = Open<ShopPanel>(PanelId::Shop);
    EXPECT_EQ(shop.chests.size(), 1);  // the better ones are at home
    EXPECT_EQ(shop.chests[0].price.count, 10);
    Button& open = *shop.gameObject.FindBelow("Chests")->FindBelow("Buy")->Get<Button>();
    world.Click(open);
    world.Click(open);
    EXPECT_EQ(PanelManager::Top<RewardListView>()->rewards.size(), 1);
    EXPECT_EQ(DayCounterKeys::GetToday(Counter::BoxesOpened), 1);
    EXPECT_EQ(GameDataManager::GetGems(), 0);
    PanelManager::PopPanel();
    world.Run(0.3s);
    EXPECT_FALSE(open.interactable);
    world.Run(181s);
    EXPECT_TRUE(open.interactable);
}

TEST_F(ShopPanels, AChestThatBecomesFreeBeforeTheAnswerCostsNothing) {
    GameDataManager::AddGems(1000, false);
    BeginChestTimers();
    Open<ShopPanel>(PanelId::Shop).Open(1);
    ASSERT_TRUE(PanelManager::Top<MessagePopup>());
    world.Run(std::chrono::seconds(GetChestWait(ChestKind::Plum)));
    Press("Buttons/Ok");
    EXPECT_TRUE(PanelManager::Top<RewardListView>());
    EXPECT_EQ(GameDataManager::GetGems(), 1000);
}

TEST_F(ShopPanels, WhatIsBoughtForGoodInARunHelpsInIt) {
    GameDataManager::AddGems(1000, false);
    Service<Scene>().Load("scenes/run.json");
    world.Run(0.1s);
    BuyShopProduct(ShopProductId::LamplighterSecret);
    EXPECT_TRUE(PlayerSkillSet::Has(Skills::shadow));
}

TEST_F(ShopPanels, WhoHasTooLittleFindsMore) {
    auto& shop = Open<ShopPanel>(PanelId::Shop);
    const auto buy = [&] { world.Click(*shop.gameObject.FindBelow("Packs")->FindBelow("Buy")->Get<Button>()); };
    buy();
    EXPECT_EQ(PanelManager::Top<ModeTabsView>()->page, 1);
    GameDataManager::AddCoins(60000, false);
    world.Run(0.3s);
    Press("Cards/1/Buy");  // 600 gems
    ASSERT_TRUE(PanelManager::Top<MessagePopup>());
    Press("Buttons/Ok");
    EXPECT_EQ(GameDataManager::GetGems(), 600);
    PanelManager::PopPanel();
    PanelManager::PopPanel();
    world.Run(0.3s);
    buy();
    EXPECT_FALSE(IsOwned(ShopProductId::StarterPack));
    Press("Buttons/Ok");
    EXPECT_TRUE(IsOwned(ShopProductId::StarterPack));
    EXPECT_EQ(GameDataManager::GetGems(), 100);  // they are in the pack
    PanelManager::PopPanel();
    world.Run(0.3s);
    EXPECT_EQ(shop.packs.at(0).product, ShopProductId::TravellersPack);
}

TEST_F(ShopPanels, RefusalsSayWhatIsMissingAndLeadToWhereMoreIs) {
    const auto refusal = [&] { return world.The<Toast>().text->text + ": " + world.Sounds(); };
    RemoteConfig::Get(1)->mode = 0;  // no videos, so it costs gems
    RewardVideoOffer::Start({}, "wheel", [] { FAIL(); });
    EXPECT_EQ(refusal(), "Not enough gems: open error ");
    EXPECT_EQ(PanelManager::Top<ModeTabsView>()->page, 1);
    PanelManager::PopPanel();
    world.Run(0.1s);
    ShowShortage(ItemIds::Felt);
    EXPECT_EQ(refusal(), "Not enough: Felt patch: error ");
    ShowShortage(ItemIds::Meeple);
    EXPECT_FALSE(PanelManager::Top());  // neither has a panel of its own
}

TEST_F(ShopPanels, GemsAreSwappedAfterAQuestion) {
    GameDataManager::AddGems(60, false);
    Open<ModeTabsView>(PanelId::Resources).page = 2;
    world.Run(0.1s);
    Press("Cards/0/Buy");
    ASSERT_TRUE(PanelManager::Top<ShopItemView>());
    EXPECT_EQ(GameDataManager::GetGems(), 60);
    Press("Swap");
    EXPECT_EQ(GameDataManager::GetCoins(), 2500);
    EXPECT_TRUE(PanelManager::Top<ModeTabsView>());
    Press("Cards/0/Buy");  // there are only ten gems left
    EXPECT_EQ(PanelManager::Top<ModeTabsView>()->page, 1);
}

TEST_F(ShopPanels, TheSecondOfTwoQuickTapsIsNoAnswer) {
    GameDataManager::AddGems(50, false);
    auto& question = PanelManager::PushPanel<ShopItemView>(PanelId::Exchange);
    question.Show(1);
    const auto tap = [&] {
        world.Run(0.3s);
        const Vec3 place = question.content->Find("Swap")->transform.Position();
        world.Play(fmt::format("tap {} {}", place.x + 360, place.y + 640));
    };
    tap();
    EXPECT_EQ(GameDataManager::GetGems(), 50);
    tap();
    EXPECT_EQ(GameDataManager::GetGems(), 0);
}

TEST_F(ShopPanels, EnergyComesForGems) {
    GameDataManager::AddGems(120, false);
    GameDataManager::GetEnergy().TrySpend(15);
    Open<CounterBadge>(PanelId::Refill);
    Press("Options/0/Buy");
    EXPECT_FALSE(PanelManager::Top());
    EXPECT_EQ(GameDataManager::GetEnergy().get_Value(), 25);
    EXPECT_EQ(GameDataManager::GetGems(), 20);
    EXPECT_EQ(Open<CounterBadge>(PanelId::Refill).options.at(0).price.count, 150);
    RemoteConfig::SetAdsRemoved(false);
    world.Run(0.1s);
    Press("Options/1/Buy");
    EXPECT_EQ(GameDataManager::GetEnergy().get_Value(), 30);
    EXPECT_EQ(GameDataManager::GetGems(), 20);
}

TEST_F(ShopPanels, TheMonthCardIsBoughtAndItsGiftTaken) {
    using enum HomeActivityBanner::Mode;
    auto& card = Open<HomeActivityBanner>(PanelId::MonthCard);
    EXPECT_EQ(card.mode, Offer);
    GameDataManager::AddGems(card.price.count, false);
    world.Run(0.1s);
    Press("Activate");
    EXPECT_FALSE(PanelManager::Top());
    Open<HomeActivityBanner>(PanelId::MonthCard);
    EXPECT_EQ(card.mode, Gift);
    Press("Claim");
    EXPECT_EQ(GameDataManager::GetGems(), 500 + 88);
    SkipTime(25 * 86400);
    Open<HomeActivityBanner>(PanelId::MonthCard);
    EXPECT_EQ(card.mode, Gift);
    Press("Claim");
    Open<HomeActivityBanner>(PanelId::MonthCard);
    EXPECT_EQ(card.mode, Extend);
    EXPECT_EQ(card.remainingDays, 5);
}

TEST_F(ShopPanels, AnOfferIsBoughtOnce) {
    GameDataManager::get_Instance().playerLevel = PlayerLevelState{.level = 2};
    GameDataManager::AddGems(1000, false);
    EXPECT_EQ(TimedOffer::Current(), ShopProductId::NoAdsOffer);
    auto& offer = Open<ProductOfferPanel>(TimedOffer::PanelOf(*TimedOffer::Current()));
    EXPECT_GT(offer.seconds, 3500);
    Press("Buy");
    EXPECT_TRUE(PanelManager::Top<RewardListPanel>());
    EXPECT_EQ(GameDataManager::GetGems(), 1000 - offer.price.count);
    EXPECT_FALSE(TimedOffer::Current());
}

// Once the hero is there, the offer is over, and his secret costs more.
TEST_F(ShopPanels, WhoInvitesAHeroAloneHearsOfTheOfferWithHisSecret) {
    for (const int hero : {HeroId::Squire, HeroId::Smith}) GameDataManager::UnlockRecord(hero);
    GameDataManager::get_Instance().playerLevel = PlayerLevelState{.level = 2};
    const auto question = [&] {
        GameDataManager::OpenRecordPanel(HeroId::Stargazer, nullptr);
        const std::string asked = PanelManager::Top<MessagePopup>()->messageText->text;
        PanelManager::PopPanel();
        return asked;
    };
    EXPECT_EQ(TimedOffer::AtHome(), ShopProductId::NoAdsOffer);
    EXPECT_EQ(question(), "Invite this hero for 800 gems?");
    SkipTime(7200);
    world.Run(0.1s);
    EXPECT_EQ(TimedOffer::AtHome(), ShopProductId::StargazerOffer);
    EXPECT_EQ(question(), "Invite this hero for 800 gems? The offer at home adds a secret, for 1,100 gems in all.");
}

TEST_F(ShopPanels, AnOfferEndsWithItsHourButForWhoeverLooksAtIt) {
    for (const int hero : {HeroId::Squire, HeroId::Smith}) GameDataManager::UnlockRecord(hero);
    GameDataManager::get_Instance().playerLevel = PlayerLevelState{.level = 2};
    GameDataManager::AddGems(1000, false);
    auto& card = world.Add<SideCard>();
    card.kind = SideCard::Kind::Offer;
    card.ShowFacts();
    EXPECT_EQ(card.panel, PanelId::ProductOffer);
    auto& offer = Open<ProductOfferPanel>(*card.panel);
    const auto wait = [&](int seconds) {
        SkipTime(seconds);
        world.Run(0.1s);
    };
    wait(3600);
    EXPECT_EQ(offer.seconds, 0);
    wait(3600);
    EXPECT_EQ(TimedOffer::Current(), ShopProductId::StargazerOffer);
    world.Run(0.1s);
    EXPECT_EQ(offer.seconds, 0) << "that is the hour of the next one";
    Press("Buy");
    EXPECT_TRUE(IsOwned(ShopProductId::NoAdsOffer));
    PanelManager::PopAll();
    card.ShowFacts();
    wait(3600);
    card.Open();
    EXPECT_FALSE(PanelManager::Top());
}
