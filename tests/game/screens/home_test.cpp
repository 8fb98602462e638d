#include "engine/base/clock.h"
#include "engine/scene/prefab.h"
#include "engine/scene/scene.h"
#include "engine/system/application.h"
#include "game/combat/hero/player_controller.h"
#include "game/data/program/resource_version.h"
#include "game/framework/event_bus.h"
#include "game/framework/trusted_clock.h"
#include "game/level/run_end.h"
#include "game/online/consent.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/one_time_gifts.h"
#include "game/progress/shop/notice_list.h"
#include "game/progress/tasks.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/screens/home/home_screen.h"
#include "game/screens/home/main_menu.h"
#include "game/screens/home/side_card.h"
#include "game/services/ads/remote_config.h"
#include "game/services/analytics.h"
#include "game/ui/message_popup.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gifts/daily_sign_in_panel.h"
#include "game/ui/popups/gifts/level_cell_view.h"
#include "game/ui/popups/gifts/reward_popup.h"
#include "game/ui/popups/heroes/hero_info_popup.h"
#include "game/ui/popups/home/activity_panel.h"
#include "game/ui/popups/home/notice_pages_panel.h"
#include "game/ui/popups/rewards/reward_panels.h"
#include "game/ui/popups/settings/settings_page.h"
#include "game/ui/popups/shop/agreement_panel.h"
#include "game/ui/popups/shop/mode_tabs_view.h"
#include "game/ui/popups/shop/shop_panel.h"
#include "game/ui/widgets/guide_mask.h"
#include "tests/test_world.h"

namespace {
// Somebody who has played before.
class HomeTest : public testing::Test {
protected:
    HomeTest() {
        SaveStore::Save("first_run_begun", true);
        GoHome();
    }
    void GoHome() { Service<Scene>().Load("scenes/home.json"), world.Run(0.1s); }
    std::string Open() {  // the prefabs of all panels that can be seen
        std::string names;
        for (const auto& each : world.Root().GetAllInChildren<BasePanel>(false)) names += each->gameObject.name + ' ';
        return names;
    }

    TestWorld world;
};
}

TEST(FirstStart, LeadsStraightIntoTheFirstRoom) {
    TestWorld world("scenes/home.json");
    world.Run(1.5s);
    EXPECT_EQ(Service<Scene>().current, "scenes/run.json");
    EXPECT_TRUE(LevelController::get_Instance().isIntroduction);
    EXPECT_FALSE(PanelManager::Top());
    world.Restart();  // in the middle of it
    world.Run(1s);
    const auto question = PanelManager::Top<MessagePopup>();
    ASSERT_TRUE(question);
    world.Click(*question->okButton);
    world.Run(1.5s);
    EXPECT_EQ(Service<Scene>().current, "scenes/run.json");
}

namespace {
// Takes what opens by itself, one after the other, and tells what it was.
std::string TakeAll(TestWorld& world, int most = 100) {
    std::string seen;
    for (int i = 0; i < most; ++i) {
        world.Run(1.5s);
        const auto open = world.Root().GetAllInChildren<BasePanel>(false);
        if (open.empty()) break;
        EXPECT_EQ(open.size(), 1) << seen;
        const std::string name = open[0]->gameObject.name;
        if (!name.starts_with("reward_")) seen += name + ' ';  // those show what was in a gift
        if (const auto joins = PanelManager::Top<ActivityPanel>()) joins->OnClaimClick();
        else if (const auto gift = PanelManager::Top<DailySignInPanel>()) gift->OnClaimClick();
        else if (const auto level = PanelManager::Top<RewardPopup>()) level->OnOkClicked();
        else BasePanel::CloseTop();
    }
    return seen;
}
}

TEST(Home, LivesThroughThreeDays) {
    TestWorld world("scenes/home.json");
    world.Run(1.5s);
    TableRegistry<HeroRecord>::Get(HeroId::Lamplighter)->sequenceActive = false;  // he knows how to play
    TableRegistry<HeroRecord>::Get(HeroId::Lamplighter)->Save();
    GameRoot::get_Instance().SwitchStage(1);
    world.Run(1.5s);
    LevelController& run = LevelController::get_Instance();
    run.level = 25, run.roomFinished = true;
    GameRoot::get_Instance().revivesLeft = 0;
    Hero().Die();
    Hero().AfterDeath();
    world.Run(1s);
    world.Click(*Scene::Find("Home")->Get<Button>());
    world.Run(1.5s);
    EXPECT_EQ(Service<Scene>().current, "scenes/home.json");

    EXPECT_EQ(TakeAll(world, 1), "level_reward ");
    world.Restart();
    EXPECT_EQ(TakeAll(world), "days squire_joins ");
    for (const char* expected : {"days squire_joins ", "days smith_joins ", "days "}) {
        Service<Clock>().date += 86400;
        world.Restart();
        EXPECT_EQ(TakeAll(world), expected);
    }
    EXPECT_EQ(GameDataManager::GetUnlockedRecordIds(), (std::vector{1, 2, 3}));
}

// Not before he has settled in, and never again.
TEST(Home, OffersAPlaceForACopyOnce) {
    TestWorld world{Stage::Settings{.withLibrary = true}};
    SaveStore::Save("first_run_begun", true);
    std::string seen;
    for (int visit = 1; visit <= 4; ++visit) {
        Service<Scene>().Load("scenes/home.json");
        seen = TakeAll(world);
        EXPECT_EQ(seen.find("message_box ") != seen.npos, visit == 3) << visit << ": " << seen;
    }
}

// A restart in between, an old gift, a hero who wants to join: nothing covers anything else.
TEST_F(HomeTest, ShowsOneThingAfterTheOther) {
    OneTimeGifts::OrderCompensation();
    GameDataManager::Count(GameDataManager::get_Instance().startsByHero, HeroId::Lamplighter);
    OnDemand<RunEnd>().last = {.heroKind = HeroId::Lamplighter, .isNew = true};
    std::string seen;
    for (GoHome(); seen.size() < 1000;) {
        world.Play("press 360 640; release");  // a thumb that is too early
        world.Run(1s);
        const std::string open = Open();
        if (open.empty()) break;
        seen += open;
        if (const auto joins = PanelManager::Top<ActivityPanel>()) joins->OnClaimClick();
        else BasePanel::CloseTop();
        world.Run(0.3s);
        EXPECT_EQ(Open(), "") << seen;
    }
    EXPECT_EQ(seen, "run_result reward_list squire_joins ");
    EXPECT_EQ(GameDataManager::GetItemCount(8), 100);
}

TEST_F(HomeTest, WhoHasFinishedAChapterIsSeenThereBeforeTheNextOneOpens) {
    GameDataManager::RecordLevelProgress(1, 50, GameMode::Adventure);
    ConfigTableLoader::AddEntry(GameMode::Adventure, 1, HeroId::Lamplighter, 0, 0);
    EquipData::AddItemsFromSpecs({{static_cast<int>(EquipSlot::Ring), 2, 0}});
    GoHome();
    world.Run(1.7s);
    EXPECT_EQ(Open(), "");
    EXPECT_EQ(world.The<MainMenu>().chapter, 1);
    EXPECT_TRUE(world.The<MainMenu>().rewardViews.at(0).isNew);
    world.Run(0.5s);
    const auto finish = PanelManager::Top<LevelCellView>();
    ASSERT_TRUE(finish);
    finish->Claim();
    world.Run(1s);
    EXPECT_EQ(world.The<MainMenu>().chapter, 2);
    const auto& hint = world.The<GuideMask>().gameObject;
    while (world.The<HomeScreen>().IsLockOpening()) {
        ASSERT_FALSE(hint.IsActive()) << "it would darken what opens";
        world.Run(0.1s);
    }
    EXPECT_FALSE(world.The<HomeScreen>().tabs[HomePage::Upgrades].isLocked);
    world.Run(0.5s);
    EXPECT_TRUE(hint.IsActive());
}

TEST_F(HomeTest, PointsAtTheHeroesOnceThereIsGearToWear) {
    const auto& guide = world.The<GuideMask>().gameObject;
    world.Run(1s);
    EXPECT_FALSE(guide.IsActive());
    EquipData::AddItemsFromSpecs({{static_cast<int>(EquipSlot::Ring), 2, 0}});
    PanelManager::PushPanel(PanelId::Plain);
    GameDataManager::SetFlag(Opened::UpgradesTab);
    world.Run(1s);
    BasePanel::CloseTop();
    world.Run(1s);
    EXPECT_FALSE(guide.IsActive()) << "it would darken the lock that opens";
    world.Run(1s);
    EXPECT_TRUE(guide.IsActive());
    world.Play("tap 216 60; run 0.5");
    EXPECT_EQ(world.The<HomeScreen>().page, HomePage::Heroes);
    EXPECT_FALSE(guide.IsActive());
}

TEST_F(HomeTest, AHintForAPageThatHeHasLeftStaysAway) {
    SaveStore::Save("first_gear_done", true);
    TakeAll(world);
    Tasks::GetDailyTasks();
    for (const auto& [name, id] : TypeOf<Counter>().members)
        if (name != "ActivityPoints") DayCounterKeys::Add(Counter(id), 5);
    PanelManager::PushPanel(PanelId::Plain);
    world.Run(1s);
    BasePanel::CloseTop();
    world.Run(0.1s);
    world.Play("tap 216 60; run 1; tap 72 60; run 0.5");
    EXPECT_EQ(world.The<HomeScreen>().page, HomePage::Shop);
}

TEST_F(HomeTest, WhereThereAreServersThePlayerIsAskedFirst) {
    world.Run(1.5s);
    EXPECT_FALSE(PanelManager::Top<AgreementPanel>()) << "there are none";
    const_cast<AppSettingsRow&>(App::GetSdkSettings()).reportUrl = "https://server.test";
    GoHome();
    world.Run(1.5s);
    ASSERT_TRUE(PanelManager::Top<AgreementPanel>());
    bool isOpen = true;
    PanelManager::Top<AgreementPanel>()->SetOnAgreed([&] { isOpen = bool(PanelManager::Top()); });
    world.Click(*PanelManager::Top()->content->Find("Buttons/Agree")->Get<Button>());
    EXPECT_FALSE(isOpen) << "it has closed before anybody goes on";
    EXPECT_TRUE(Consent::IsGiven());

    // And he says whether they may recognise him.
    auto& settings = world.The<SettingsPage>();
    for (const bool may : {true, false}) {
        settings.OnOptInClick();
        const auto question = PanelManager::Top<MessagePopup>();
        world.Click(may ? *question->okButton : *question->cancelButton);
        settings.Refresh();
        EXPECT_EQ(settings.mayRecognise, may);
    }
    GoHome();
    world.Run(1.5s);
    EXPECT_FALSE(PanelManager::Top<AgreementPanel>());
}

TEST_F(HomeTest, EscapeAsksWhetherToQuit) {
    world.Run(1s);
    const auto hero = Scene::Find<HeroInfoPopup>();
    hero->Show();
    world.Play("run 0.3; key Escape; run 0.3");
    EXPECT_FALSE(hero->gameObject.IsActive());
    EXPECT_EQ(Open(), "");
    world.Play("key Escape; key Escape; run 0.5");
    EXPECT_EQ(Open(), "message_box ");
    world.Click(*PanelManager::Top<MessagePopup>()->cancelButton);
    world.Run(0.5s);
    EXPECT_FALSE(PanelManager::Top());
    world.Play("key Escape; run 0.5");
    EXPECT_FALSE(Service<Application>().quitting);
    world.Click(*PanelManager::Top<MessagePopup>()->okButton);
    EXPECT_TRUE(Service<Application>().quitting);
}

TEST_F(HomeTest, TabsLeadToTheirPagesAndTellWhatIsNew) {
    const auto& home = world.The<HomeScreen>();
    const auto tab = [&](const char* name) { return world.Root().FindBelow("Tabs")->FindBelow(name); };
    const HomeTabButton& shop = home.tabs[HomePage::Shop];
    EXPECT_TRUE(shop.marker) << "a chest is ready, for a video";
    RemoteConfig::Get(1)->mode = 0;  // there are none, so it costs gems
    world.Run(0.6s);
    EXPECT_FALSE(shop.marker);
    auto& menu = world.The<MainMenu>();
    menu.OnModeListButton();
    world.Run(0.5s);
    EXPECT_GT(menu.modeDropDown->Size().y, 0);
    world.Sounds();
    world.Click(*tab("Shop")->Get<Button>());
    world.Run(0.5s);
    EXPECT_EQ(home.page, HomePage::Shop);
    EXPECT_EQ(menu.modeDropDown->Size().y, 0) << "the list of series closes behind who leaves";
    EXPECT_EQ(world.Sounds(), "tab ");
    world.Click(*tab("Upgrades")->Get<Button>());
    world.Run(0.1s);
    EXPECT_EQ(home.page, HomePage::Shop);  // it is locked
    const auto isSaid = [] { return !PanelManager::NoticeLayer().GetAllInChildren<Text>(false).empty(); };
    EXPECT_TRUE(isSaid());
    world.Click(*tab("Heroes")->Get<Button>());
    world.Run(0.1s);
    EXPECT_FALSE(isSaid()) << "it would lie across the next page";
    GameDataManager::SetFlag(Opened::UpgradesTab);
    world.Run(1.2s);
    EXPECT_FALSE(tab("Upgrades")->Find("Lock")->IsActive());
    EventBus::Send(Events::openPage, HomePage::Upgrades);
    EXPECT_EQ(home.page, HomePage::Upgrades);

    EXPECT_FALSE(tab("Heroes")->Find("Marker")->IsActive());
    GameDataManager::UnlockRecord(HeroId::Smith);
    world.Run(0.6s);
    EXPECT_TRUE(tab("Heroes")->Find("Marker")->IsActive());
    EventBus::Send(Events::menuHidden, true);
    world.Run(0.1s);
    EXPECT_FALSE(tab("Heroes")->IsActive());
    world.Play("key Escape");  // is for the view that has taken their place
    EXPECT_FALSE(PanelManager::Top());
}

TEST_F(HomeTest, NewsHaveACardWhileThereAreAny) {
    const auto card = Spawn("prefabs/ui/home/side_cards.json", world.The<HomeScreen>().gameObject).FindBelow("News");
    world.Run(0.1s);
    EXPECT_FALSE(card->IsActive());
    GameRoot::get_Instance().debugMode = true;  // players have it only when the server says so
    NoticeList::Load(ResourceVersion::LoadJsonFromResources("news.json"));
    NoticeList::Evaluate();
    world.Run(0.6s);
    EXPECT_TRUE(card->Find("New")->IsActive());
    world.Click(*card->Get<Button>());
    world.Run(0.5s);
    auto& panel = *PanelManager::Top<NoticePagesPanel>();
    ASSERT_EQ(panel.pages.size(), 3);
    EXPECT_FALSE(panel.pages[0].isNew);
    EXPECT_TRUE(panel.pages[1].isNew);
    std::string looks;
    Service<Analytics>().onEvent.Add(&panel, [&](const std::string& name, const std::string& value) {
        if (name == "notice_page") looks += value + ' ';
    });
    for (const int page : {1, 0, 1}) panel.currentPage = page, world.Run(0.1s);
    EXPECT_EQ(looks, "gatherers welcome gatherers ");
    EXPECT_FALSE(panel.pages[1].isNew);
    panel.Buy(1);
    world.Run(0.5s);
    EXPECT_EQ(panel.pages.size(), 2);
    BasePanel::CloseTop();
    EventBus::Send("close_notices");
    world.Run(0.5s);
    EXPECT_FALSE(PanelManager::Top());
}

// Whoever buys the gems that he lacks is somebody else for the server, but the offer is still before him.
TEST_F(HomeTest, WhatANoticeOffersStaysUntilItCloses) {
    Service<TrustedClock>().localUtcOffsetMs = 8 * 3'600'000;  // where the server is
    const std::int64_t end = TrustedClock::NowUnixSeconds() + 60;
    const auto offer = [=](int id) {
        return fmt::format(R"("{0}": {{ "id": "{0}", "title": "For small purses", "endTime": {1}, "text5": "100",
                               "entries": {{ "1": {{ "itemId": "8", "count": {0} }} }},
                               "conditions": "{{\"gemRange\": \"-1|50\"}}" }})",
                           id, end);
    };
    NoticeList::Load(JsonUtil::Parse('{' + offer(1) + ',' + offer(2) + '}'));
    auto& panel = PanelManager::PushPanel<NoticePagesPanel>(PanelId::Notices);
    world.Run(0.1s);
    panel.Buy(0);
    EXPECT_TRUE(PanelManager::Top<ModeTabsView>()) << "it sells gems";
    GameDataManager::AddGems(300, false);
    PanelManager::PopPanel();
    world.Run(6s);  // home chooses the notices anew
    EXPECT_FALSE(NoticeList::CountActive());
    panel.Buy(0);
    EXPECT_EQ(GameDataManager::GetGems(), 200);
    EXPECT_EQ(GameDataManager::GetItemCount(ItemIds::Die), 1);
    PanelManager::PopPanel();
    world.Run(60s);
    ASSERT_EQ(panel.pages.size(), 1);
    EXPECT_TRUE(panel.pages[0].isOver);
    panel.Buy(0);
    EXPECT_EQ(GameDataManager::GetGems(), 200);
}

TEST_F(HomeTest, ACounterLeadsToItsShelfInTheShop) {
    const auto tap = [&](GameObject& below, const std::string& counter) {
        const auto place = below.FindBelow("Counters")->Find(counter)->Get<RectTransform>()->OnCanvas();
        const Vec2 middle = (place.min + place.max) / 2.0f;
        world.Play(fmt::format("tap {} {}; run 1.5", middle.x, middle.y));
    };
    const auto isInSight = [&](const char* shelf) {
        GameObject& items = *world.The<ShopPanel>().gameObject.Find("Shelves/Items");
        const auto place = items.Find(shelf)->Get<RectTransform>()->OnCanvas();
        return !PanelManager::Top() && place.min.y > 0 && place.max.y < 1200;
    };
    for (const char* shelf : {"Coins", "Gems"}) {
        tap(world.The<HomeScreen>().gameObject, shelf);
        EXPECT_TRUE(isInSight(shelf)) << shelf;
        auto& gifts = PanelManager::PushPanel(PanelId::FreeGifts);
        world.Run(1s);
        tap(gifts.gameObject, "Energy");
        EXPECT_NE(PanelManager::Top().Get(), &gifts);
        PanelManager::PopPanel();
        world.Run(1s);
        tap(gifts.gameObject, shelf);
        EXPECT_TRUE(isInSight(shelf)) << shelf << " above the gifts";
    }
}
