#include "game/screens/home/main_menu.h"
#include "engine/base/assets.h"
#include "engine/ui/controls.h"
#include "game/combat/hero/player_controller.h"
#include "game/framework/trusted_clock.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/hero_tracks.h"
#include "game/progress/item_ids.h"
#include "game/progress/shop/notice_list.h"
#include "game/run/game_root.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "tests/game/online/online_world.h"

#include <algorithm>

namespace {
class MainMenuTest : public testing::Test {
protected:
    MainMenuTest() { SaveStore::Save("first_run_begun", true); }  // else home leads into it
    void Reach(int chapter, int room, GameMode mode = GameMode::Adventure) {
        world.Root();
        for (int each = 1; each < chapter; ++each) GameDataManager::RecordLevelProgress(each, 50, mode);
        GameDataManager::RecordLevelProgress(chapter, room, mode);
    }
    void Open(std::chrono::duration<double> time = 4s) {  // by then all that is new has been shown
        world.Root();
        Service<Assets>().Add("scenes/page.json", R"({ "children": { "Canvas": { "Canvas": {}, "children": {
            "Page": { "from": "prefabs/ui/home/battle_page.json" } } } } })");
        Service<Scene>().Load("scenes/page.json");
        world.Run(time);
    }
    MainMenu& Menu() { return world.The<MainMenu>(); }
    void Press(const std::string& button) {
        const Ref<GameObject> found = Menu().gameObject.Find(button);
        if (found->IsActive()) world.Click(*found->Get<Button>());
    }
    void Change(const std::string& button) {  // and waits until the lid has opened again
        Press(button);
        world.Run(3s);
    }
    std::string Shown(const std::string& label) { return Menu().gameObject.Find(label)->Get<Text>()->text; }
    std::string Place() { return fmt::format("{} {}", static_cast<int>(Menu().currentMode), Menu().chapter); }

    struct World : TestWorld {
        void ForgetTime() {
            game->services.Add<TrustedClock>().SetUp();
            TrustedClock::EnableSync({});
        }
    } world;
};
}

TEST_F(MainMenuTest, EachSeriesOpensWhereThePlayerLeftIt) {
    Reach(3, 50);
    Reach(2, 5, GameMode::Hard);
    Open();
    EXPECT_EQ(Place(), "0 4");  // the chapter that is new
    world.Sounds();
    Press("Next");
    world.Run(1s);
    EXPECT_EQ(world.Sounds(), "click page ");
    EXPECT_EQ(Shown("Closed/Text"), "Finish Clockwork Yard first");
    EXPECT_FALSE(Menu().gameObject.Find("Play")->IsActive());

    Change("Modes/List/0");
    EXPECT_EQ(Place(), "2 2");
    EXPECT_EQ(Shown("Card/Name"), "Button Meadow");
    Press("Previous");
    world.Run(1s);
    Change("Modes/List/0");
    EXPECT_EQ(Place(), "0 5");
    world.Restart();
    Open();
    EXPECT_EQ(Place(), "0 5");
    Change("Modes/List/0");
    EXPECT_EQ(Place(), "2 1");
}

TEST_F(MainMenuTest, AFingerTurnsThePages) {
    Reach(2, 5);
    Open();
    world.Sounds();
    world.Play("press 600 800; drag 200 800 0.2; release; run 1");
    EXPECT_EQ(Place(), "0 3");
    EXPECT_EQ(world.Sounds(), "page ");
}

TEST_F(MainMenuTest, AChapterThatIsNewOpensOnce) {
    Reach(1, 50);
    Open(0.1s);
    const auto state = [] { return ConfigTableLoader::GetLevel(2, GameMode::Adventure)->state; };
    EXPECT_EQ(state(), LevelRecord::Unlocked);
    EXPECT_FALSE(Menu().nodes.at(1).isOpen);
    world.Run(3s);
    EXPECT_EQ(world.Sounds(), "chapter_opens ");
    EXPECT_EQ(state(), LevelRecord::Seen);
    EXPECT_TRUE(Menu().nodes.at(1).isOpen);
    EXPECT_EQ(DayCounterKeys::GetToday(Counter::LevelEntriesMarked), 1);
}

TEST_F(MainMenuTest, PlayPaysOnceHoweverOftenItIsPressed) {
    Open();
    Press("Play");
    Press("Play");
    world.Run(0.1s);
    Press("Play");
    EXPECT_EQ(GameDataManager::GetEnergy().get_Value(), 15);
    EXPECT_EQ(DayCounterKeys::GetToday(Counter::LevelStartsMode0), 1);
    world.Run(1s);
    EXPECT_EQ(GameRoot::get_Instance().currentStage, 1);
    EXPECT_TRUE(GameRoot::get_Instance().hero);
    EXPECT_EQ(DayCounterKeys::GetToday(Counter::LevelStartsMode0), 1);
}

TEST_F(MainMenuTest, WhoeverIsTooTiredStays) {
    GameDataManager::GetEnergy().TrySpend(16);
    Open();
    EXPECT_TRUE(Menu().price.isDear);
    Press("Play");
    EXPECT_EQ(GameDataManager::GetEnergy().get_Value(), 4);
    EXPECT_NE(world.Sounds().find("error"), std::string::npos);
    Reach(2, 50);
    world.Run(0.1s);
    EXPECT_TRUE(Menu().canReplay);
    world.Click(*Menu().gameObject.Find("Card/Replay/Toggle")->Get<Button>());
    world.Run(0.1s);
    EXPECT_FALSE(Menu().hasPrice);
    Press("Play");
    EXPECT_EQ(GameDataManager::GetEnergy().get_Value(), 4);
    EXPECT_TRUE(GameDataManager::get_Instance().levelRewardsOff);
}

TEST_F(MainMenuTest, AFreeReplaySaysWhatItBringsForAsLongAsItWaits) {
    Reach(3, 50);
    Open();
    Press("Previous");
    world.Run(1s);
    EXPECT_EQ(Shown("Card/Replay/Text"), "Free replay: a finish brings 25 meeples");
    Press("Card/Replay/Toggle");
    world.Run(0.1s);
    EXPECT_EQ(Shown("Card/Replay/Text"), "No energy, gear, upgrades or loot, but 25 meeples if won");
    ConfigTableLoader::AddEntry(GameMode::Adventure, 3, Menu().hero, 1000, 7);
    world.Run(0.1s);
    EXPECT_EQ(Shown("Card/Replay/Text"), "No energy, gear, upgrades or loot");
}

TEST_F(MainMenuTest, EndlessPlayLeadsBackToTheSeriesBeforeEvenAfterARestart) {
    Open();
    Change("Endless");
    EXPECT_EQ(Place(), "0 1");
    EXPECT_NE(world.Sounds().find("error"), std::string::npos);
    Reach(4, 50);
    Open();
    EXPECT_TRUE(Menu().endless.isOpen && Menu().endless.isNew);
    EXPECT_FALSE(Menu().gameObject.Find("Endless/Rewards")->IsActive());
    HeroTrackManager::CountRun();
    world.Run(0.1s);
    EXPECT_EQ(Shown("Endless/Rewards"), "1");
    Change("Modes/List/0");
    Press("Endless");
    Press("Endless");  // a double tap is one
    world.Run(0.7s);
    EXPECT_EQ(Menu().currentMode, GameMode::Hard);
    world.Run(0.2s);
    EXPECT_EQ(Menu().currentMode, GameMode::Endless);
    world.Run(2s);
    EXPECT_FALSE(HeroTrackManager::GetNewContentFlag());
    EXPECT_EQ(Shown("Play/Price/Gift"), "Free today");
    world.Restart();
    Open();
    EXPECT_EQ(Menu().currentMode, GameMode::Endless);
    Change("Endless");
    EXPECT_EQ(Menu().currentMode, GameMode::Hard);
}

TEST_F(MainMenuTest, WhoHasToWaitForTheTimeStartsAgain) {
    Reach(4, 50);
    Open();
    Change("Endless");
    world.ForgetTime();
    Press("Play");
    world.Run(0.2s);
    EXPECT_EQ(GameDataManager::CountStarts(), 0) << "it might cost gems on the true day";
    Press("Play");
    EXPECT_EQ(GameDataManager::CountStarts(), 1);
}

TEST(MainMenu, WhoeverStartedWithoutANetworkHasNewsAfterARun) {
    OnlineWorld world;
    SaveStore::Save("first_run_begun", true);
    world.Connect(&AppSettingsRow::gameServerUrl, "");
    world.server.publisher.content["activities"] = PublisherServer::Json::parse(
        R"({"1": {"id": "gems", "endTime": 4102444800, "entries": {"1": {"itemId": "102", "count": 5}}}})");
    world.isOnline = false;
    NoticeList::Fetch();
    Service<Scene>().Load("scenes/home.json");
    world.Run(0.1s);
    EXPECT_FALSE(NoticeList::CountActive());
    world.isOnline = true;
    world.Click(*world.The<MainMenu>().gameObject.Find("Play")->Get<Button>());
    world.Run(0.1s);
    EXPECT_TRUE(NoticeList::CountActive());
}

TEST_F(MainMenuTest, WhoPaysForEndlessPlayWaitsForNobody) {
    Reach(4, 50);
    GameDataManager::AddItem(ItemIds::Ticket, 1, false);
    DayCounterKeys::Add(Counter::LevelStartsMode1);
    Open();
    Change("Endless");
    world.ForgetTime();
    Press("Play");
    EXPECT_EQ(GameDataManager::CountStarts(), 1);
    EXPECT_EQ(GameDataManager::GetItemCount(ItemIds::Ticket), 0);
}

// Sizes and moments as players know them.
TEST_F(MainMenuTest, TheListOfSeriesOpensAndClosesOnlyWhenItRests) {
    Open();
    const auto height = [this] { return Menu().modeDropDown->Size().y; };
    Press("Mode");
    world.Run(0.1s);
    Press("Mode");
    world.Run(0.3s);
    EXPECT_EQ(height(), 154);
    PanelManager::PushPanel(PanelId::Plain);
    world.Run(0.1s);
    EXPECT_EQ(height(), 0);
    PanelManager::PopPanel();
    world.Run(0.5s);
    Press("Mode");
    world.Run(0.3s);
    Press("Mode");
    world.Run(0.3s);
    EXPECT_EQ(height(), 0);
}

TEST_F(MainMenuTest, SaysWhatHasToBeDoneFirst) {
    Reach(3, 50);
    Reach(3, 50, GameMode::Hard);
    GameDataManager::get_Instance().savedEnumA = GameMode::Hard;
    Open();
    EXPECT_EQ(Shown("Closed/Text"), "Finish it in Adventure first");
}
