#include "app/simple_player.h"
#include "engine/base/clock.h"
#include "engine/system/input.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/core/sound_manager.h"
#include "game/framework/event_bus.h"
#include "game/level/level_exit_trigger.h"
#include "game/level/names.h"
#include "game/level/run_end.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/item_ids.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/services/ads/remote_config.h"
#include "game/services/analytics.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/skill_choice_panel.h"
#include "game/ui/popups/abilities/skill_gained_panel.h"
#include "game/ui/popups/gifts/daily_sign_in_panel.h"
#include "game/ui/popups/heroes/hero_panels.h"
#include "game/ui/popups/run/level_jump_panel.h"
#include "game/ui/popups/run/pause_panel.h"
#include "game/ui/popups/run/revive_panel.h"
#include "game/ui/popups/run/run_result_panel.h"
#include "game/ui/popups/shop/mode_tabs_view.h"
#include "tests/test_world.h"

namespace {
class RunPanelsTest : public testing::Test {
protected:
    RunPanelsTest() { world.Run(0.1s); }
    void Press(const std::string& button) {  // of the top panel
        world.Click(*PanelManager::Top()->content->Find(button)->Get<Button>());
        world.Run(0.2s);
    }
    void Tap(const std::string& button) {  // where it lies, whatever lies above it
        const auto place = PanelManager::Top()->content->Find(button)->Get<RectTransform>()->OnCanvas();
        const Vec2 middle = (place.min + place.max) / 2.0f;
        world.Play(fmt::format("tap {} {}", middle.x, middle.y));
    }
    RevivePanel& Fall() {
        Hero().Die();
        Hero().AfterDeath();
        world.Run(0.32s);
        return *PanelManager::Top<RevivePanel>();
    }
    TestWorld world{"scenes/run.json"};
};
}

TEST_F(RunPanelsTest, PauseTellsHowTheRunGoes) {
    ItemEffects::Apply(1001);
    PlayerSkillSet::Add(103);
    Hero().SetHp(42);
    auto& panel = PanelManager::PushPanel<PausePanel>(PanelId::Pause);
    EXPECT_TRUE(Service<Clock>().isPaused);
    EXPECT_EQ(panel.hp, 42);
    EXPECT_EQ(panel.attack, Hero().attack.current);
    ASSERT_EQ(panel.gained.size(), 2u);
    EXPECT_EQ(panel.gained[0].name, AbilityCell(1001).name);
    EXPECT_EQ(panel.gained[1].name, SkillCell(103).name);
    Press("Continue");
    EXPECT_FALSE(Service<Clock>().isPaused);
}

TEST_F(RunPanelsTest, OneButtonSwitchesMusicAndSounds) {
    auto& panel = PanelManager::PushPanel<PausePanel>(PanelId::Pause);
    SoundManager::SetMusicVolume(0);  // the other one can still be heard
    world.Run(0.02s);
    for (const bool isLoud : {false, true, false}) {
        EXPECT_EQ(panel.isLoud, isLoud);
        EXPECT_EQ(SoundManager::IsOn(), isLoud);
        Press("Sound");
    }
    Press("Sound");
    world.Restart();
    EXPECT_FALSE(SoundManager::IsOn());
}

TEST_F(RunPanelsTest, WhoGivesUpIsAskedFirst) {
    Hero().experience.runCoins = 70;
    PanelManager::PushPanel(PanelId::Pause);
    Press("Quit");
    EXPECT_EQ(PanelManager::Top<MessagePopup>()->messageText->text, "You lose whatever you found in it.");
    Press("Buttons/Ok");  // plays on
    EXPECT_TRUE(PanelManager::Top<PausePanel>());
    EXPECT_EQ(Hero().experience.runCoins, 70);
    Press("Quit");
    Press("Buttons/Cancel");
    world.Run(1s);
    EXPECT_EQ(Service<Scene>().current, "scenes/home.json");
    EXPECT_FALSE(GameProgress::GetFlag());
    EXPECT_EQ(GameDataManager::GetCoins(), 0);
    world.Run(1s);
    EXPECT_TRUE(PanelManager::Top<DailySignInPanel>());  // cheers him up, though it is his first day
}

TEST_F(RunPanelsTest, GettingUpCostsWicksOrGemsOnceTheGameIsKnown) {
    const struct {
        int starts;
        GameMode mode;
        int room, wicks, gems;
        std::string wicksAndGemsAfter;  // none: he stays down
    } cases[] = {
        {5, GameMode::Adventure, 20, 3, 100, "3 100"}, {6, GameMode::Adventure, 20, 3, 100, "2 100"},
        {6, GameMode::Hard, 49, 0, 100, "0 70"},       {6, GameMode::Adventure, 20, 0, 29, ""},
        {6, GameMode::Endless, 149, 2, 100, "0 100"},  {6, GameMode::Endless, 149, 1, 100, "1 64"},
        {6, GameMode::Endless, 49, 1, 100, "0 100"},
    };
    const auto has = [] {
        return fmt::format("{} {}", GameDataManager::GetItemCount(ItemIds::Wick), GameDataManager::GetGems());
    };
    std::string reported;
    Service<Analytics>().onEvent.Add(&world.Root(), [&](const std::string& name, const std::string& value) {
        if (name == "paid_revives") reported += value;
    });
    for (const auto& each : cases) {
        GameDataManager::get_Instance().startsByHero.Value()[2] = each.starts;
        GameDataManager::get_Instance().startsByHero.Save();
        GameDataManager::AddItem(ItemIds::Wick, each.wicks - GameDataManager::GetItemCount(ItemIds::Wick), false);
        GameDataManager::AddGems(each.gems - GameDataManager::GetGems(), false);
        GameRoot::get_Instance().revivesLeft = 1;
        LevelController::get_Instance().mode = each.mode;
        LevelController::get_Instance().level = each.room - 1;  // is cleared: he fell in the next one, before a restart
        Fall();
        Press("Ways/Up");
        const bool isDown = each.wicksAndGemsAfter.empty();
        EXPECT_EQ(Hero().dead, isDown);
        EXPECT_EQ(Service<Clock>().isPaused, isDown);
        if (isDown) {
            PanelManager::PopPanel();  // the shop
            EXPECT_TRUE(PanelManager::Top<RevivePanel>()->price.isDear);
            Hero().Revive();
            PanelManager::PopPanel();
            world.Run(0.2s);
        } else {
            EXPECT_EQ(has(), each.wicksAndGemsAfter);
        }
    }
    EXPECT_EQ(reported, "12") << "those for gems, counted for good";
}

TEST_F(RunPanelsTest, WhoDoesNotGetUpInTimeEndsTheRun) {
    Hero().experience.runCoins = 70;
    const RevivePanel& offer = Fall();
    EXPECT_EQ(offer.seconds, 5);
    world.Run(3s);
    PanelManager::PushPanel(PanelId::Plain);  // in the meantime nothing is lost
    world.Run(9s);
    PanelManager::PopPanel();
    EXPECT_EQ(offer.seconds, 3);
    Service<Application>().SetFocused(false);
    world.Run(9s);
    Service<Application>().SetFocused(true);
    EXPECT_EQ(offer.seconds, 3);
    world.Run(2.4s);
    EXPECT_EQ(GameDataManager::GetCoins(), 0);
    world.Run(0.2s);
    EXPECT_EQ(GameDataManager::GetCoins(), 70);
}

TEST_F(RunPanelsTest, WhoFallsChoosesWhenHeIsUpAgain) {
    LevelController::get_Instance().skillChoices = 1;  // the boss has fallen with him
    Hero().Die();
    EventBus::Send(Events::choiceDue);
    EventBus::Send(Events::skillFound, Skills::survival);
    EXPECT_FALSE(PanelManager::Top());
    EXPECT_TRUE(PlayerSkillSet::Has(Skills::survival)) << "it is his, even if he closes the game now";
    Fall().OnReviveClicked();
    ASSERT_TRUE(PanelManager::Top<SkillGainedPanel>());
    PanelManager::Top<SkillGainedPanel>()->Continue();
    EXPECT_TRUE(PanelManager::Top<SkillChoicePanel>());
}

TEST_F(RunPanelsTest, AThumbThatStillSteersAnswersNothing) {
    world.Play("press 100 900");
    Service<Input>().Touch({100, 900}, false);  // in the very moment in which the panel opens
    PanelManager::PushPanel(PanelId::ItemTip);  // a touch anywhere closes it
    world.Run(0.4s);
    world.Play("tap 360 640");
    EXPECT_TRUE(PanelManager::Top());
    world.Run(0.1s);
    world.Play("tap 360 640");
    EXPECT_FALSE(PanelManager::Top());

    GameDataManager::get_Instance().startsByHero.Value()[2] = 6;
    GameDataManager::get_Instance().startsByHero.Save();
    const RevivePanel& offer = Fall();
    world.Run(0.6s);
    Tap("Ways/GiveUp");
    ASSERT_TRUE(PanelManager::Top<RevivePanel>());
    world.Run(0.9s);
    EXPECT_EQ(offer.seconds, 5);
    Tap("Ways/Up");  // too dear
    ASSERT_FALSE(PanelManager::Top<RevivePanel>());
    world.Run(0.2s);
    Tap("Bar/Back");  // a click has opened the shop, so it listens at once
    ASSERT_TRUE(PanelManager::Top<RevivePanel>());
    world.Run(0.2s);
    Tap("Ways/GiveUp");
    EXPECT_FALSE(PanelManager::Top<RevivePanel>());
}

TEST_F(RunPanelsTest, AVideoGetsHimUpEveryOtherTimeAndThreeTimesADay) {
    GameDataManager::get_Instance().startsByHero.Value()[2] = 6;
    GameDataManager::get_Instance().startsByHero.Save();
    std::string offered;
    for (int fall = 0; fall < 20; ++fall) {
        GameRoot::get_Instance().revivesLeft = 1;
        const bool hasVideo = Fall().hasVideo;
        offered += hasVideo ? 'v' : '-';
        if (hasVideo) Press("Ways/Watch");
        else Hero().Revive(), PanelManager::PopPanel();
        world.Run(0.2s);
        EXPECT_FALSE(Hero().dead);
        EXPECT_FALSE(PanelManager::Top());
    }
    EXPECT_EQ(std::ranges::count(offered, 'v'), 3) << offered;
    EXPECT_LT(offered.find('-'), offered.rfind('v')) << offered;
}

// Who has bought the ads away gets up for nothing as often as others are offered a video, and for a wick at other times.
TEST_F(RunPanelsTest, NobodyPaysBesideAFreeRevival) {
    GameDataManager::get_Instance().startsByHero.Value()[2] = 6;
    GameDataManager::get_Instance().startsByHero.Save();
    GameDataManager::AddItem(ItemIds::Wick, 20, false);
    RemoteConfig::SetAdsRemoved(false);
    int free = 0;
    for (int fall = 0; fall < 20; ++fall) {
        GameRoot::get_Instance().revivesLeft = 1;
        const int wicks = GameDataManager::GetItemCount(ItemIds::Wick);
        const RevivePanel& offer = Fall();
        const bool isFree = offer.isFree;
        EXPECT_EQ(offer.content->Find("Ways/Up/Free")->IsActive(), isFree);
        EXPECT_NE(offer.content->Find("Ways/Up/Price")->IsActive(), isFree);
        EXPECT_FALSE(offer.content->Find("Ways/Watch")->IsActive());
        Press("Ways/Up");
        EXPECT_FALSE(Hero().dead);
        EXPECT_FALSE(PanelManager::Top());
        EXPECT_EQ(wicks - GameDataManager::GetItemCount(ItemIds::Wick), isFree ? 0 : 1);
        free += isFree;
    }
    EXPECT_EQ(free, 3);
}

TEST_F(RunPanelsTest, ResultsShowWhatWasFoundAndHowTheLevelsRise) {
    LevelController::get_Instance().level = 30, LevelController::get_Instance().roomFinished = true;
    GameRoot::get_Instance().revivesLeft = 0;
    Hero().experience.runCoins = 70;
    Hero().itemPickups = {1, 1, 4};
    ItemEffects::Apply(1001);
    Hero().Die();
    Hero().AfterDeath();
    world.Run(0.4s);
    RunResultPanel& panel = *PanelManager::Top<RunResultPanel>();
    EXPECT_EQ(panel.room, 30);
    EXPECT_TRUE(panel.isRecord);
    EXPECT_EQ(panel.loot.size(), 3u);
    EXPECT_EQ(panel.gained.size(), 1u);
    EXPECT_EQ(panel.player.level, 1);
    EXPECT_EQ(world.Sounds().find("defeat"), std::string::npos) << "he still falls";
    world.Run(20s);
    const std::string sounds = world.Sounds();
    EXPECT_NE(sounds.find("defeat"), sounds.npos);
    EXPECT_EQ(sounds.find("music/home"), sounds.npos) << "it begins at home";
    const GameDataManager& player = GameDataManager::get_Instance();
    EXPECT_GT(panel.player.level, 1);
    EXPECT_EQ(panel.player.level, player.playerLevel.Value().level);
    EXPECT_EQ(panel.player.experience, player.playerLevel.Value().experience);
    EXPECT_EQ(panel.hero.experience, player.idLevels.Value().Find(2)->experience);

    RunResult older = OnDemand<RunEnd>().last;
    older.heroKind = 99, older.level = 12;
    panel.Show(older);
    EXPECT_EQ(panel.heroName, "") << "an update has taken him away";
    EXPECT_EQ(panel.room, 12);
}

// He closed the game when his hero had fallen.
TEST_F(RunPanelsTest, ResultsWaitAtHomeUntilTheyAreRead) {
    Hero().experience.runCoins = 70;
    Hero().itemPickups = {4};
    Hero().equipmentPickups = {{.type = 1, .quality = 3, .level = 10}};
    GameRoot::get_Instance().revivesLeft = 0;
    Hero().Die();
    world.Run(0.02s);
    std::string extras;  // of the piece: each has others
    for (int start = 0; start < 4; ++start) {
        world.Restart();
        Service<Scene>().Load("scenes/home.json");
        world.Run(1s);
        const auto results = PanelManager::Top<RunResultPanel>();
        ASSERT_EQ(bool(results), start < 3) << start;
        if (!results) break;
        ASSERT_EQ(results->loot.size(), 3u);
        EXPECT_EQ(results->loot[0].label, "70");
        EXPECT_EQ(results->loot[2].item, ItemIds::Felt);
        std::string now;
        for (const RewardStat& each : results->loot[1].stats) now += each.name + each.value;
        EXPECT_TRUE(start == 0 || now == extras) << now;
        extras = now;
        if (start < 2) continue;
        Press("Card/Home");
        Press("Card/Home");  // it has done so already
        world.Run(2s);
        EXPECT_FALSE(PanelManager::Top<RunResultPanel>());
    }
    EXPECT_EQ(GameDataManager::GetCoins(), 70);
}

TEST_F(RunPanelsTest, TheHerosNewLevelIsAnnouncedBehindResultsThatHaveWaited) {
    LevelController::get_Instance().level = 30, LevelController::get_Instance().roomFinished = true;
    GameRoot::get_Instance().revivesLeft = 0;
    Hero().Die();
    Hero().AfterDeath();
    world.Run(0.4s);
    for (int start = 0; start < 2; ++start) {
        world.Restart();
        Service<Scene>().Load("scenes/home.json");
        world.Run(1s);
    }
    Press("Card/Home");
    for (int panels = 0; panels < 9 && !PanelManager::Top<HeroLevelUpPanel>(); ++panels) {
        world.Run(2s);
        if (PanelManager::Top() && !PanelManager::Top<HeroLevelUpPanel>()) BasePanel::CloseTop();
    }
    ASSERT_TRUE(PanelManager::Top<HeroLevelUpPanel>());
    EXPECT_EQ(PanelManager::Top<HeroLevelUpPanel>()->fromLevel, 1);
}

TEST_F(RunPanelsTest, WhoKnowsEndlessPlayIsOfferedAShorterWay) {
    const struct {
        int best, coinRoom = 0, coins = 0, gemRoom = 0, gems = 0;
    } cases[] = {{49, 0}, {50, 25, 625}, {99, 49, 745}, {100, 50, 1000, 90, 4}, {250, 125, 1625, 225, 10}};
    for (const auto& each : cases) {
        GameDataManager::get_Instance().bestValues.Value()[Hero().heroKind] = each.best;
        GameDataManager::get_Instance().bestValues.Save();
        const auto& offer = PanelManager::PushPanel<LevelJumpPanel>(PanelId::LevelJump);
        EXPECT_EQ(offer.coinRoom, each.coinRoom) << each.best;
        EXPECT_EQ(offer.gemRoom, each.gemRoom) << each.best;
        EXPECT_TRUE(each.coinRoom == 0 || offer.coins == each.coins) << each.best;
        EXPECT_TRUE(each.gemRoom == 0 || offer.gems == each.gems) << each.best;
        PanelManager::PopPanel();
    }
}

// Who has cleared 110 rooms before leaves out half of them, and wins the first fight behind them.
TEST_F(RunPanelsTest, AJumpLeadsToAFightThatCanBeWon) {
    GameDataManager::get_Instance().bestValues.Value()[Hero().heroKind] = 110;
    GameDataManager::get_Instance().bestValues.Save();
    GameRoot::get_Instance().mode = GameMode::Endless;
    LevelController::get_Instance().level = -1;
    LevelController::get_Instance().StartLevel(1);
    world.Run(2s);
    Press("Coins");  // he has none
    EXPECT_EQ(PanelManager::Top<ModeTabsView>()->page, 2);
    PanelManager::PopPanel();
    EXPECT_TRUE(LevelController::get_Instance().IsGateHeld());
    GameDataManager::AddCoins(2000, false);
    Press("Coins");
    EXPECT_EQ(GameDataManager::GetCoins(), 975);

    world.Restart();  // what was paid for survives it
    Service<Scene>().Load("scenes/run.json");
    world.Run(0.1s);
    const LevelController& run = LevelController::get_Instance();
    EXPECT_EQ(run.skillChoices, 2);
    EXPECT_EQ(Hero().experience.killCount, 330);  // whose strength he has, too
    Hero().attack.baseValue = 1000;               // like one who gets that far
    Hero().stats.maxHpBase = 5000;
    SimplePlayer player(world);
    for (int seconds = 0; run.level < 55 && seconds < 200; ++seconds) player.Play(1s);
    EXPECT_EQ(run.skillChoices, 0);
    EXPECT_EQ(PlayerSkillSet::get_Instance().skills.Count(), 2u);
    EXPECT_EQ(Hero().experience.pickedLevel, Hero().experience.runLevel);
    for (int seconds = 0; !run.roomFinished && seconds < 100; ++seconds) player.Play(1s);
    EXPECT_TRUE(run.level == 55 && run.roomFinished) << run.level;
}
