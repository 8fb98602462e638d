#include "engine/ui/controls.h"
#include "game/combat/hero/player_controller.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/heroes/abilities.h"
#include "game/progress/heroes/hero_numbers.h"
#include "game/progress/heroes/hero_tracks.h"
#include "game/progress/item_ids.h"
#include "game/progress/run_start.h"
#include "game/screens/home/home_screen.h"
#include "game/services/ads/remote_config.h"
#include "game/services/analytics.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gear/gear_actions.h"
#include "game/ui/popups/heroes/hero_grid.h"
#include "game/ui/popups/heroes/hero_info_popup.h"
#include "game/ui/popups/heroes/hero_page.h"
#include "game/ui/popups/heroes/hero_panels.h"
#include "game/ui/popups/upgrades/upgrade_panel.h"
#include "tests/game/skip_time.h"
#include "tests/test_world.h"

namespace {
class HeroesTest : public testing::Test {
protected:
    HeroesTest() {
        SaveStore::Save("first_run_begun", true);  // else home leads into it
        world.Run(0.1s);
    }

    void Tap(GameObject& above, const std::string& path) {
        world.Click(*above.Find(path)->Get<Button>());
        world.Run(0.6s);
    }
    void TapCard(const std::string& path) { Tap(world.The<HeroGrid>().gameObject, "Grid/Cards/" + path); }
    void TapPage(const std::string& path) { Tap(page.gameObject, "Page/" + path); }
    void Open(int hero) {
        page.Open(hero);
        world.Run(0.3s);
    }
    std::string Contents() {
        std::string active;
        for (const char* each : {"Board", "Profile"})
            if (page.gameObject.Find("Page")->Find(each)->IsActive()) active += each;
        return active;
    }

    TestWorld world{"scenes/home.json"};
    HeroPage& page = world.The<HeroPage>();
    GameDataManager& player = GameDataManager::get_Instance();
};
}

TEST_F(HeroesTest, EveryCardSaysWhatIsNext) {
    GameDataManager::UnlockRecord(HeroId::Smith);
    player.idLevels.Value()[HeroId::Lamplighter] = {.level = GameDataManager::maxIdLevel};
    world.Run(0.1s);
    const HeroGrid& grid = world.The<HeroGrid>();
    std::string cards;
    for (const HeroCard& each : grid.cards)
        cards += std::to_string(each.heroId) + (each.isLocked ? "locked " : each.isNew ? "new " : " ");
    EXPECT_EQ(cards, "2 1locked 3new 4locked 5locked 0locked ");
    EXPECT_TRUE(grid.cards[0].isHighest);
    EXPECT_EQ(grid.cards[0].exp, grid.cards[0].expNeeded) << "a full bar";
    EXPECT_EQ(grid.cards[2].price, 0) << "he is here";

    TapCard("5");  // nobody is there yet
    EXPECT_FALSE(page.gameObject.IsActive());
    TapCard("2");
    EXPECT_EQ(page.currentHero, HeroId::Smith);
    EXPECT_TRUE(grid.isCovered);
    TapPage("Tabs/Back");
    EXPECT_FALSE(grid.isCovered);
    EXPECT_FALSE(grid.cards[2].isNew) << "the player has looked at him";
    for (const char* each : {"0", "2"}) world.Click(*grid.gameObject.Find("Grid/Cards")->Find(each)->Get<Button>());
    EXPECT_EQ(page.hero.heroId, HeroId::Smith) << "two quick taps, and one hero's page stands for another";
}

TEST_F(HeroesTest, TabsShareOnePageAndTheLastOneWins) {
    Open(HeroId::Lamplighter);
    EXPECT_FALSE(page.hasTabs) << "there is no gear yet";
    EXPECT_EQ(Contents(), "Profile");
    page.Leave();
    EquipData::AddItemsFromSpecs({{1, 2, 0}});
    Open(HeroId::Lamplighter);
    EXPECT_EQ(Contents(), "Board");
    for (const auto tab : {HeroPage::Tab::Abilities, HeroPage::Tab::Training, HeroPage::Tab::Abilities}) {
        page.currentTab = tab;
        world.Run(0.05s);
    }
    world.Run(0.3s);
    EXPECT_EQ(Contents(), "Profile");
}

TEST_F(HeroesTest, WhatGearHasChangedIsToldOnItsTabOnly) {
    EquipData::AddItemsFromSpecs({{1, 2, 0}});
    Open(HeroId::Lamplighter);
    ShowStatChangeToasts({{EquipType::Attack, 5}});
    const auto told = [] { return PanelManager::NoticeLayer().GetAllInChildren<Text>(false).size(); };
    world.Run(0.1s);
    EXPECT_EQ(told(), 1);
    page.currentTab = HeroPage::Tab::Abilities;
    world.Run(0.1s);
    EXPECT_EQ(told(), 0);
}

TEST_F(HeroesTest, WhoeverIsChosenIsReady) {
    const auto button = [&] { return page.gameObject.Find("Page/Play")->GetAllInChildren<Text>(false).at(0)->text; };
    Open(HeroId::Lamplighter);
    player.SelectItem(HeroId::Squire);
    world.Run(0.1s);
    EXPECT_EQ(button(), "Take the Lamplighter");
    player.SelectItem(HeroId::Lamplighter);
    world.Run(0.1s);
    EXPECT_EQ(button(), "Ready");
}

TEST_F(HeroesTest, TrainingShowsAtOnceAndSaysWhyNot) {
    EquipData::AddItemsFromSpecs({{1, 2, 0}});
    GameDataManager::AddItem(ItemIds::Meeple, HeroUpgradeStore::GetUpgradeCost(1), false);
    Open(HeroId::Lamplighter);
    page.currentTab = HeroPage::Tab::Training;
    world.Run(0.1s);
    const int before = page.values[0].value, gain = page.values[0].gain;
    EXPECT_GT(gain, 0);
    page.Upgrade();
    page.Upgrade();  // a second tap while he still jumps
    world.Run(0.1s);
    EXPECT_EQ(page.trainingLevel, 1);
    EXPECT_EQ(page.values[0].value, before + gain);
    page.Leave();  // in the middle of it
    Open(HeroId::Lamplighter);
    EXPECT_FALSE(page.isHappy);
    EXPECT_FALSE(page.canTrain);
    page.Upgrade();
    EXPECT_EQ(page.trainingLevel, 1);
    EXPECT_NE(PanelManager::NoticeLayer().GetInChildren<Text>(), nullptr) << "it tells what is missing";
}

TEST_F(HeroesTest, AHeroJoinsForGems) {
    EquipData::AddItemsFromSpecs({{1, 2, 0}});
    const int price = GameDataManager::GetRecordPrice(HeroId::Jester);
    GameDataManager::AddGems(price - 1, false);
    const auto invite = [&] {
        TapPage("Invite");
        Tap(*PanelManager::Top()->content, "Buttons/Ok");
    };
    Open(HeroId::Jester);
    EXPECT_FALSE(page.hasPrevious);
    invite();
    EXPECT_FALSE(GameDataManager::HasIdInList(HeroId::Jester));
    EXPECT_EQ(GameDataManager::GetGems(), price - 1);
    PanelManager::PopAll();
    GameDataManager::AddGems(1, false);
    invite();
    EXPECT_EQ(GameDataManager::GetGems(), 0);
    EXPECT_TRUE(page.hasTabs);
    EXPECT_TRUE(page.hasPrevious) << "he is one of them";
    TapPage("Play");
    EXPECT_EQ(player.selection, HeroId::Jester);
    EXPECT_FALSE(page.gameObject.IsActive());
    const HomeScreen& home = world.The<HomeScreen>();
    EXPECT_FALSE(home.barsHidden);
    EXPECT_EQ(home.page, HomePage::Battle);
}

TEST_F(HeroesTest, AGuestComesForOneRunAndPaysOnce) {
    RemoteConfig::Get(1)->mode = 0;  // no videos, so it costs gems
    GameDataManager::AddGems(12, false);
    for (int i = 0; i < 3; ++i) {
        if (i == 2) GameDataManager::SelectItem(HeroId::Lamplighter);  // who plays before him
        TapCard("3/More");
        TapCard(i == 0 ? "3/Detail/Try" : "3/Detail/Paid");
        EXPECT_EQ(GameDataManager::GetGems(), 7);
        EXPECT_EQ(player.selection, HeroId::Stargazer);
    }
    EXPECT_TRUE(world.The<HeroGrid>().mainCard.isLocked);
    CountStart(HeroId::Stargazer, GameMode::Adventure);
    GameDataManager::EnsureSelection();  // as each run does at its end
    EXPECT_EQ(player.selection, HeroId::Lamplighter);
    Service<Scene>().Load("scenes/home.json");
    world.Run(1s);
    while (PanelManager::Top()) BasePanel::CloseTop(), world.Run(1s);  // first, whatever opens by itself
    EXPECT_EQ(PanelManager::NoticeLayer().GetInChildren<Text>()->text, "The Stargazer has gone home. It was fun.");
    TapCard("3/More");
    TapCard("3/Detail/Try");
    EXPECT_EQ(GameDataManager::GetGems(), 2);
}

TEST_F(HeroesTest, ACardUnfoldsAndFoldsUpAgain) {
    const std::string arrow = "tap 198 460; run 0.5";
    world.Play("tap 200 60; run 1; " + arrow);
    const auto detail = world.The<HeroGrid>().gameObject.Find("Grid/Cards/3/Detail");
    EXPECT_TRUE(detail->IsActive());
    world.Play(arrow);
    EXPECT_FALSE(detail->IsActive());
}

TEST_F(HeroesTest, TheBadgeOfTheTabLeadsToAHero) {
    const auto hasBadge = [&] {
        world.Run(0.6s);
        return world.The<HomeScreen>().tabs[HomePage::Heroes].marker;
    };
    GameDataManager::AddExperience(900);  // opens an ability for everybody
    EXPECT_TRUE(GameDataManager::HasUnseenUnlock());
    EXPECT_FALSE(hasBadge());
    GameDataManager::AddIdExperience(HeroId::Lamplighter, 60);
    EXPECT_TRUE(hasBadge());
    Open(HeroId::Lamplighter);
    EXPECT_FALSE(hasBadge());
}

TEST_F(HeroesTest, AGuestWhoIsInvitedStays) {
    GameDataManager::AddGems(5, false);
    TapCard("3/More");
    world.Click(*world.The<HeroGrid>().gameObject.Find("Grid/Cards/3/Detail/Try")->Get<Button>());
    TapCard("3");
    EXPECT_FALSE(page.gameObject.IsActive()) << "a double tap";
    GameDataManager::UnlockRecord(HeroId::Stargazer);
    GameDataManager::SelectItem(HeroId::Lamplighter);
    Service<Scene>().Load("scenes/home.json");
    world.Run(0.2s);
    EXPECT_EQ(PanelManager::NoticeLayer().GetInChildren<Text>(), nullptr) << "nobody has gone home";
}

TEST_F(HeroesTest, BothBoardsOfUpgradesShowWhatWasBought) {
    GameDataManager::AddCoins(500, false);
    Open(HeroId::Lamplighter);
    page.ShowUpgrades();
    world.Run(0.1s);
    page.upgrades->OnUpgradeClick();
    page.Leave();  // while the reel still rolls
    world.Run(3s);
    EXPECT_EQ(world.The<HomeScreen>().gameObject.GetInChildren<UpgradePanel>()->slotViews[0].level, 1);
    Open(HeroId::Lamplighter);
    page.ShowUpgrades();
    world.Run(0.1s);
    EXPECT_EQ(page.upgrades->slotViews[0].level, 1);
    EXPECT_TRUE(page.upgrades->canUpgrade || page.upgrades->nextLevel > 0) << "the reel has come to rest";

    GameDataManager::AddExperience(1000);
    world.Run(0.1s);
    page.upgrades->OnUpgradeClick();
    EXPECT_EQ(player.chapterData.Value().count, 2);
    Service<Scene>().Load("scenes/run.json");  // it ends without a mistake
    world.Run(0.1s);
}

TEST_F(HeroesTest, TheHeroOnTheBattlePageTellsWhoHeIs) {
    world.Play("tap 360 670");  // his feet
    EXPECT_TRUE(world.The<HeroInfoPopup>().gameObject.IsActive());
}

TEST_F(HeroesTest, ANewLevelIsShownOnceWithWhatItOpens) {
    constexpr int hero = HeroId::Lamplighter;
    GameDataManager::AddIdExperience(hero, 60 + 180 + 350);
    const auto& panel = PanelManager::PushPanel<HeroLevelUpPanel>(PanelId::HeroLevelUp);
    EXPECT_EQ(panel.toLevel, 4);
    EXPECT_EQ(panel.unlocks.size(), GameDataManager::GetIdUnlocksBetween(hero, 1, 4).size());
    EXPECT_EQ(player.idLevels.Value()[hero].shownLevel, 4);
    PanelManager::PopPanel();

    EXPECT_TRUE(GameDataManager::HasUnseenUnlock(hero));
    HeroInfoPopup& info = *world.Spawn("prefabs/ui/heroes/hero_info.json").Get<HeroInfoPopup>();
    info.gameObject.SetActive(false);
    info.Show();
    EXPECT_FALSE(info.hasAll);
    EXPECT_TRUE(info.unlocks[0].isNew);
    EXPECT_FALSE(GameDataManager::HasUnseenUnlock(hero)) << "the player has looked";
}

TEST_F(HeroesTest, TwelveNumbersAddUpWhatHeWears) {
    auto& panel = PanelManager::PushPanel<HeroStatsPanel>(PanelId::HeroStats);
    EXPECT_EQ(panel.rows[10].value, "+8%") << "his own";
    auto piece = EquipData::CreateItem(EquipType::WalkerDamage, 1, true, 0);
    piece->value = 12;
    EquipData::Equip(EquipData::OnItemGained(std::move(piece), false), false);
    panel.Show(HeroId::Lamplighter);
    EXPECT_EQ(panel.rows[4].value, "+12");
    EXPECT_EQ(panel.rows[11].value, "+5%");
}

TEST_F(HeroesTest, TheFirstHeroStartsTheFirstRun) {
    auto& panel = PanelManager::PushPanel<FirstHeroPanel>(PanelId::FirstHero);
    int looks = 0;
    Service<Analytics>().onEvent.Add(
        panel, [&](const std::string&, const std::string& value) { looks += value.ends_with("first_hero_3"); });
    panel.SelectOption(2);
    panel.SelectOption(2);
    EXPECT_EQ(looks, 1);
    EXPECT_TRUE(panel.options[2].isSelected);
    panel.StartRun(true);
    world.Run(3s);
    EXPECT_TRUE(GameDataManager::HasIdInList(HeroId::Smith)) << "he stays";
    EXPECT_EQ(Hero().heroKind, HeroId::Smith);
}

TEST(HeroesAtHome, BeginTheirRunsWithWhatTheirPageSays) {
    TestWorld world("scenes/home.json");
    constexpr int hero = HeroId::Lamplighter;
    GameDataManager::AddItem(ItemIds::Meeple, 100, false);
    GameDataManager::AddCoins(10000, false);
    GameDataManager::AddExperience(3000);
    EquipData::AddItemsFromSpecs({{1, 4, 10}, {4, 5, 10}, {5, 3, 0}});
    EquipData::EquipBest();
    while (HeroUpgradeStore::Train(hero) || GameDataManager::AdvanceChapter()) {
    }
    HeroPage& page = world.The<HeroPage>();
    page.Open(hero);
    world.Run(0.1s);
    const std::vector<HeroValue> shown = page.values;
    Service<Scene>().Load("scenes/run.json");
    world.Run(0.1s);
    EXPECT_GT(shown[0].value, DataTable<HeroRow>::Need(hero).hp);
    EXPECT_EQ(shown[0].value, Hero().maxHp);
    EXPECT_EQ(shown[1].value, Hero().attack.current);
    EXPECT_EQ(shown[2].value, Hero().stats.bonusDamage);
}

static int CountOf(Counter counter) { return DayCounterKeys::GetTotal(counter); }

static void ExpectWhatIsLeft(int meeples) {
    EXPECT_EQ(GameDataManager::GetCoins(), CountOf(Counter::CoinsEarned) - CountOf(Counter::CoinsSpent));
    EXPECT_EQ(GameDataManager::GetGems(), CountOf(Counter::GemsEarned) - CountOf(Counter::GemsSpent));
    EXPECT_EQ(GameDataManager::GetItemCount(ItemIds::Meeple), meeples);
}

// The level up to which the hero's new ones have been shown.
static int Announce(int hero, int before) {
    const IdLevelState state = GameDataManager::get_Instance().idLevels.Value()[hero];
    if (state.shownLevel == state.level) return before;
    EXPECT_EQ(state.shownLevel, before);
    const int now = PanelManager::PushPanel<HeroLevelUpPanel>(PanelId::HeroLevelUp).toLevel;
    PanelManager::PopPanel();
    return now;
}

static void BuyUpgrades() {
    while (GameDataManager::AdvanceChapter()) {
    }
}

static void PlayEndlessly(int room, const std::set<int>& heroes) {
    for (const int each : heroes) {
        GameDataManager::RaiseRecord(each, room);
        HeroTrackManager::CountRun();
    }
    EXPECT_TRUE(HeroTrackManager::ClaimDailyGems());
}

static int ClaimTiers(const std::set<int>& heroes) {
    int claims = 0;
    for (const auto& [tier, row] : DataTable<TierRow>::get_Rows())
        for (const int each : heroes) claims += !HeroTrackManager::ClaimTier(each, tier).empty();
    return claims;
}

// Each day the game ends and starts again after another step.
TEST(HeroesAtHome, TwoWeeksAddUp) {
    TestWorld world;
    constexpr int hero = HeroId::Lamplighter, bought = HeroId::Squire, guest = HeroId::Jester;
    const auto player = []() -> GameDataManager& { return GameDataManager::get_Instance(); };
    int announced = 1, trained = 0, meeples = 0, tiers = 0, day = 0;
    const std::function<void()> steps[] = {
        [&] {  // what runs bring
            GameDataManager::AddCoins(1500, false), GameDataManager::AddGems(60, false);
            GameDataManager::AddExperience(200), GameDataManager::AddIdExperience(hero, 400);
            GameDataManager::AddItem(ItemIds::Meeple, 10, false);
            meeples += 10;
        },
        [&] { announced = Announce(hero, announced); },
        [&] {
            while (HeroUpgradeStore::Train(hero)) meeples -= HeroUpgradeStore::GetUpgradeCost(++trained);
        },
        BuyUpgrades,
        [&] { GameDataManager::BuyRecord(bought); },
        [&] {
            if (day == 7) GameDataManager::SelectItem(guest);
        },
        [&] { GameDataManager::EnsureSelection(); },  // each run ends so
        [&] {
            PlayEndlessly(4 * day, {hero, bought});
        },
        [&] {
            tiers += ClaimTiers({hero, bought});
        },
    };
    for (day = 1; day <= 14; ++day) {
        for (std::size_t step = 0; step < std::size(steps); ++step) {
            steps[step]();
            if (step != static_cast<std::size_t>(day) % std::size(steps)) continue;
            world.Run(0.02s);
            world.Restart();
        }
        ExpectWhatIsLeft(meeples);
        EXPECT_EQ(player().selection, hero);
        SkipTime(86400);
    }
    EXPECT_EQ(player().idLevels.Value()[hero].level, announced);
    EXPECT_GT(announced, 5);
    EXPECT_EQ(HeroUpgradeStore::GetLevel(hero), trained);
    EXPECT_EQ(CountOf(Counter::HeroUpgrades), trained);
    EXPECT_LE(player().chapterData.Value().count, player().playerLevel.Value().level);
    EXPECT_EQ(CountOf(Counter::GemsSpent), GameDataManager::GetRecordPrice(bought));
    EXPECT_EQ(tiers, 2 * 7) << "up to room 56";
    EXPECT_FALSE(GameDataManager::HasIdInList(guest));
}
