#include "app/simple_player.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/entity_list.h"
#include "game/level/level_exit_trigger.h"
#include "game/level/run_end.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/hero_tracks.h"
#include "game/progress/item_ids.h"
#include "game/progress/run_start.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/run/level_jump_panel.h"
#include "tests/test_world.h"

// Whole runs, from home to their results, and the game is closed again and again on the way.

namespace {
class JourneyTest : public testing::Test {
protected:
    void Begin(const RunChoice& choice) {
        EXPECT_EQ(BuyRun(choice), RunAnswer::Started);
        GameRoot::get_Instance().SwitchStage(choice.chapter);
        world.Run(1.2s);
    }
    void Restart() {
        world.Restart();
        GameRoot::get_Instance().AskToResume();
        world.Click(*PanelManager::Top<MessagePopup>()->okButton);
        world.Run(1.2s);
    }
    void JumpTo270() {
        Begin({.mode = GameMode::Endless});
        world.Run(1s);
        ASSERT_EQ(PanelManager::Top<LevelJumpPanel>()->gemRoom, 270);
        LevelJumpPanel::JumpToLevel(270);
    }
    static void ReachRoom300(int hero) {
        ConfigTableLoader::CompleteAllLevels();
        TableRegistry<HeroRecord>::Get(hero)->sequenceActive = false;
        TableRegistry<HeroRecord>::Get(hero)->Save();
        GameDataManager::RaiseBest(hero, 300);
        GameDataManager::AddItem(ItemIds::Ticket, 5, false);
    }
    // Until the fight in this room has begun, or the run is over. Nobody he meets on the way lasts long.
    void PlayTo(int room) {
        for (int steps = 0; !IsOver() && steps < 3000; ++steps) {
            SimplePlayer(world).Play(0.3s);
            if (IsOver() || (Run().level == room && !Run().roomFinished && !Run().isIntroduction)) return;
            for (const Ref<Unit>& each : std::vector(EntityList::get_Instance().units))
                if (each) each->TakeHit({.amount = 1'000'000'000});
        }
    }
    static bool IsOver() { return Result().heroKind != 0; }
    static const RunResult& Result() { return OnDemand<RunEnd>().last; }
    static LevelController& Run() { return LevelController::get_Instance(); }

    // Closes the game in this fight. He comes back to the same one, and no healthier than he was when it began.
    void CloseAndComeBack(int room) {
        const int id = Run().roomId, chapter = Run().chapterId, health = Hero().experience.healthAtStart;
        Hero().SetHp(Hero().maxHp);  // hearts of a captain, say
        world.Run(0.02s);
        Restart();
        EXPECT_LE(Hero().hp, health) << room;
        PlayTo(room);
        EXPECT_EQ(Run().roomId, id) << room;
        EXPECT_EQ(Run().chapterId, chapter) << room;
    }

    TestWorld world{"scenes/home.json"};
};
}

TEST_F(JourneyTest, AChapterIsWonAndPaidOnce) {
    GameDataManager::AddRegenResource(5, false);
    Begin({.chapter = 1});
    for (const int room : {1, 10, 23, 50}) {
        PlayTo(room);
        ASSERT_EQ(Run().level, room);
        CloseAndComeBack(room);
    }
    PlayTo(51);
    EXPECT_TRUE(Result().isWon);
    EXPECT_EQ(Result().level, 50);
    EXPECT_GT(Result().gains.runCoins, 0);
    EXPECT_TRUE(ConfigTableLoader::GetLevel(2, GameMode::Adventure)->IsOpen());
    const int coins = GameDataManager::GetCoins();
    EXPECT_GE(coins, Result().gains.runCoins);
    world.Restart();
    EXPECT_EQ(GameDataManager::GetCoins(), coins);
    EXPECT_FALSE(GameProgress::GetFlag());
}

// What a jump leaves out counts once a room behind it is cleared, and beyond the last chapter each stretch keeps the one
// that was drawn for it.
TEST_F(JourneyTest, EndlessPlayCountsWhatIsClearedBehindAJump) {
    const int hero = GameDataManager::get_Instance().selection;
    ReachRoom300(hero);
    GameDataManager::get_Instance().heroTrackPoints = OrderedMap<int, int>();  // a new season
    JumpTo270();
    RunEnd::GiveUp();
    EXPECT_EQ(HeroTrackManager::GetPoints(hero), 0);
    EXPECT_EQ(HeroTrackManager::GetDailyState(), HeroTrackManager::Daily::Waits);

    JumpTo270();
    PlayTo(270);
    ASSERT_EQ(Run().level, 270);
    CloseAndComeBack(270);
    GameRoot::get_Instance().revivesLeft = 0;
    Hero().Die();
    Hero().AfterDeath();
    world.Run(0.4s);
    EXPECT_EQ(Result().level, 0);
    EXPECT_EQ(HeroTrackManager::GetPoints(hero), 0);
    EXPECT_EQ(HeroTrackManager::GetDailyState(), HeroTrackManager::Daily::Claimable) << "a run is finished";
    EXPECT_EQ(Result().experience, GameDataManager::LevelCoinReward(1, 0, GameMode::Endless));

    OnDemand<RunEnd>().last = RunResult();
    JumpTo270();
    PlayTo(281);
    for (int times = 0; times < 3; ++times) CloseAndComeBack(281);
    EXPECT_EQ(Run().chapterSequence.back(), Run().chapterId);
    PlayTo(282);
    RunEnd::GiveUp();
    EXPECT_EQ(HeroTrackManager::GetPoints(hero), 281);
}

// Rented skills and charms grow with the rooms. At a jump, the one behind it counts, also for whoever is led back.
TEST_F(JourneyTest, WhatOneTakesAlongForAJumpIsWorthTheRoomBehindIt) {
    constexpr int rentedBat = 2008, rentedPillow = 2009;
    ReachRoom300(GameDataManager::get_Instance().selection);
    JumpTo270();
    const int attack = Hero().attack.current, health = Hero().maxHp;
    const auto amount = [](int skill) { return 270 / 20 * DataTable<SkillRow>::Need(skill).amount; };
    for (const int each : {rentedBat, rentedPillow}) PlayerSkillSet::Add(each);
    EXPECT_EQ(Hero().attack.current, attack + amount(rentedBat));
    EXPECT_EQ(Hero().maxHp, health + amount(rentedPillow));

    Hero().experience.levelUpPending = false;
    Hero().experience.pickedLevel = Hero().experience.runLevel;  // nothing else to choose
    Run().skillChoices = 0;
    PanelManager::PopAll();
    LevelExitTrigger::LeaveRoom();
    world.Run(2s);
    ASSERT_EQ(Run().level, 270);
    Restart();
    EXPECT_EQ(Hero().maxHp, health + amount(rentedPillow));
    ASSERT_GT(std::ranges::count(Run().waiting, RoomReward::Charms), 0);
    Run().Meet(RoomReward::Charms);
    ASSERT_FALSE(Run().goods.empty());
    for (const LevelDrop& each : Run().goods) EXPECT_GT(each.amount, 300) << each.id;
    PanelManager::PopAll();
    LevelExitTrigger::LeaveRoom();
    world.Run(2s);
    EXPECT_EQ(Run().level, 270);
    EXPECT_EQ(Run().pendingJumpLevel, 0);
}
