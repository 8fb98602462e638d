#include "game/level/run_end.h"
#include "app/simple_player.h"
#include "engine/picture/room.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/units/entity_list.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/level/level_drop_table.h"
#include "game/level/level_exit_trigger.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/gifts.h"
#include "game/progress/heroes/hero_tracks.h"
#include "game/progress/item_ids.h"
#include "game/progress/run_start.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "tests/game/win_room.h"
#include "tests/test_world.h"

#include <random>

namespace {
class RunEndTest : public testing::Test {
protected:
    RunEndTest() { Begin(); }
    void Begin() { Service<Scene>().Load("scenes/run.json"), world.Run(0.1s); }
    static void Find() {
        Hero().experience.runCoins = 70;
        Hero().gemsGained = 3;
        Hero().experience.kind6Drops = 2;
        Hero().itemPickups = {1, 1, 4};
        Hero().equipmentPickups = {{.type = 1, .quality = 2, .level = 10}};
    }
    static std::string Wealth() {
        const GameDataManager& player = GameDataManager::get_Instance();
        return fmt::format("{} coins, {} gems, {} dice, {} oil, {} felt, {} pieces, experience {} {}",
                           GameDataManager::GetCoins(), GameDataManager::GetGems(),
                           GameDataManager::GetItemCount(ItemIds::Die), GameDataManager::GetItemCount(ItemIds::LampOil),
                           GameDataManager::GetItemCount(ItemIds::Felt), Registry<EquipItem>::get_Records().Count(),
                           player.playerLevel.Value().experience, player.idLevels.Value().Find(2)->experience);
    }
    TestWorld world;
};
}

TEST_F(RunEndTest, AllThatWasFoundIsPaidOnce) {
    LevelController& level = LevelController::get_Instance();
    level.level = 7, level.roomFinished = true;
    Find();
    GameRoot::get_Instance().revivesLeft = 0;
    Hero().Die();
    Hero().AfterDeath();
    world.Run(0.4s);
    const std::string paid = "70 coins, 3 gems, 2 dice, 2 oil, 1 felt, 1 pieces, experience 4 54";  // and a new level
    EXPECT_EQ(Wealth(), paid);
    const RunResult& result = OnDemand<RunEnd>().last;
    EXPECT_FALSE(result.isWon);
    EXPECT_TRUE(result.isRecord);
    EXPECT_EQ(result.level, 7);
    EXPECT_EQ(result.rewards.size(), 6u);
    EXPECT_EQ(ConfigTableLoader::GetBestProgress(GameMode::Adventure).Value().stage, 7);

    world.Run(1s);
    world.Click(*Scene::Find("Home")->Get<Button>());  // having seen it
    world.Run(2s);
    EXPECT_EQ(Service<Scene>().current, "scenes/home.json");
    EXPECT_FALSE(GameProgress::GetFlag());
    world.Restart();
    EXPECT_EQ(Wealth(), paid);
}

// A free replay costs no energy, and nothing comes home; but the hero has finished the chapter.
TEST_F(RunEndTest, AFreeReplayCostsAndPaysNothing) {
    ConfigTableLoader::CompleteAllLevels();
    GameDataManager::AddItem(ItemIds::Die, 1, false);
    const std::string before = Wealth();
    const int energy = GameDataManager::GetEnergy().get_Value();
    EXPECT_EQ(BuyRun({.chapter = 3, .isReplay = true}), RunAnswer::Started);
    GameRoot::get_Instance().SwitchStage(3);
    world.Run(1s);
    LevelController& run = LevelController::get_Instance();
    for (const auto& [event, row] : DataTable<RoomEntryRow>::get_Rows()) {
        run.eventId = event;
        for (const LevelDrop& each : LevelDropTable::BuildLevelDrops())
            EXPECT_TRUE(each.kind == LevelDrop::Ability || each.kind == LevelDrop::Skill) << event;
    }
    run.eventId = 0;
    for (const int room : {10, 50}) {
        run.isIntroduction = false, run.level = room - 1;
        run.NextRoom();
        for (int second = 0; second < 5; ++second) {
            for (const Ref<Unit>& each : std::vector(EntityList::get_Instance().units))
                if (each) each->TakeHit({.amount = 1'000'000});
            PanelManager::PopAll();
            world.Run(1s);
        }
        EXPECT_TRUE(run.roomFinished) << room;
    }
    EXPECT_TRUE(run.waiting.empty());
    EXPECT_EQ(BoardBuilder::get_Instance().gameObject.Get<Room>()->gateOpen, 1);
    LevelExitTrigger::LeaveRoom();
    world.Run(1s);
    EXPECT_TRUE(OnDemand<RunEnd>().last.Value().isWon);
    EXPECT_EQ(Wealth(), before);
    EXPECT_EQ(GameDataManager::GetEnergy().get_Value(), energy);
    const auto finish = ConfigTableLoader::FindPendingEntry();
    ASSERT_TRUE(finish) << "home has meeples for it";
    EXPECT_EQ(OnDemand<RunEnd>().last.Value().meeples, CountMeeples(*finish)) << "and the results announce them";
}

TEST_F(RunEndTest, AFreeReplayIsFinishedWithItsLastBoss) {
    ConfigTableLoader::CompleteAllLevels();
    for (const bool isBeaten : {false, true}) {
        EXPECT_EQ(BuyRun({.chapter = 3, .isReplay = true}), RunAnswer::Started);
        GameRoot::get_Instance().SwitchStage(3);
        world.Run(1s);
        LevelController& run = LevelController::get_Instance();
        run.isIntroduction = false, run.level = 49;
        run.NextRoom();
        if (isBeaten) WinRoom();
        world.Run(0.02s);
        RunEnd::GiveUp();
        EXPECT_EQ(bool(ConfigTableLoader::FindPendingEntry()), isBeaten);
    }
}

TEST_F(RunEndTest, AMistakeOnTheWayOutHoldsNobodyInTheGate) {
    LevelController& run = LevelController::get_Instance();
    auto& holder = PooledEffectGroup::get_Instance().effectHolder;
    const auto loot = std::exchange(holder, {});
    LevelExitTrigger::LeaveRoom();
    holder = loot;
    EXPECT_TRUE(world.Log().starts_with("LeaveRoom: "));
    world.Run(1.4s);
    EXPECT_EQ(run.level, 1);
    EXPECT_TRUE(Hero().driver->IsDriving());
}

// Nobody loses anything by closing the game when the hero has fallen for good.
TEST_F(RunEndTest, WhoClosesTheGameIsPaidAtTheNextStart) {
    Find();
    GameRoot::get_Instance().revivesLeft = 0;
    Hero().Die();
    world.Run(0.02s);
    EXPECT_EQ(GameDataManager::GetCoins(), 0);
    for (int start = 0; start < 2; ++start) {
        world.Restart();
        EXPECT_EQ(GameDataManager::GetCoins(), 70) << start;
        EXPECT_FALSE(GameProgress::GetFlag());
    }
}

TEST_F(RunEndTest, WhatWasFoundIsPaidWhenAnUpdateTakesTheChapterAway) {
    Find();
    world.Run(0.02s);
    auto run = SaveStore::Load<RunRecord>("run");
    run.state.chapterId = 99;
    SaveStore::Save("run", run);
    world.Restart();
    EXPECT_EQ(GameDataManager::GetCoins(), 70);
    EXPECT_TRUE(OnDemand<RunEnd>().last.Value().isNew) << "he is told";
    EXPECT_FALSE(SaveStore::Has("run"));
}

TEST_F(RunEndTest, TheGateOfTheLastRoomFinishesTheChapter) {
    LevelController& level = LevelController::get_Instance();
    level.level = 49;
    level.NextRoom();
    Hero().experience.levelCap = 0;  // nothing to choose in between
    WinRoom();
    world.Run(3s);
    Hero().transform.SetPosition(level.blockers.at(0)->transform.Position());  // the last chest comes first
    world.Run(1s);
    BasePanel::CloseTop();
    world.Run(1s);
    Hero().transform.SetPosition({0, 0, 41});
    world.Run(0.2s);
    EXPECT_TRUE(OnDemand<RunEnd>().last.Value().isWon);
    EXPECT_TRUE(ConfigTableLoader::GetLevel(2, GameMode::Adventure)->IsOpen());
}

TEST_F(RunEndTest, WhoFallsTogetherWithTheLastBossHasWon) {
    LevelController& level = LevelController::get_Instance();
    level.level = 50, level.roomFinished = true;
    GameRoot::get_Instance().revivesLeft = 0;
    level.waiting = {RoomReward::TreasureChest};
    Hero().Die();
    Hero().AfterDeath();
    world.Run(0.4s);
    EXPECT_FALSE(Hero().dead) << "he gets up for the last chest";
    level.waiting.clear();
    Hero().Die();
    Hero().AfterDeath();
    world.Run(0.4s);
    EXPECT_TRUE(OnDemand<RunEnd>().last.Value().isWon);
}

TEST_F(RunEndTest, WhoClosesTheGameBeforeHeGetsUpStillHasTheLastChest) {
    for (const bool hasChest : {true, false})  // a free replay has none
        for (const int revivesLeft : {1, 0})
            for (const auto moment : {0.02s, 0.5s, 0.9s, 1.3s}) {
                SCOPED_TRACE(fmt::format("chest {}, revivals {}, {}", hasChest, revivesLeft, moment.count()));
                GameProgress::NewGame();
                OnDemand<RunEnd>().last = RunResult();
                Begin();
                LevelController::get_Instance().level = 50;
                if (hasChest) LevelController::get_Instance().waiting = {RoomReward::TreasureChest};
                GameRoot::get_Instance().revivesLeft = revivesLeft;
                Hero().Die();
                world.Run(moment);
                world.Restart();
                EXPECT_EQ(GameProgress::GetFlag(), hasChest);
                EXPECT_EQ(OnDemand<RunEnd>().last.Value().isWon, !hasChest);
                if (!hasChest) continue;
                Begin();
                world.Run(3s);
                EXPECT_FALSE(Hero().dead);
                EXPECT_FALSE(PanelManager::Top());
                EXPECT_EQ(GameRoot::get_Instance().revivesLeft, revivesLeft);
                EXPECT_TRUE(LevelController::get_Instance().IsGateHeld());
            }
}

TEST_F(RunEndTest, AnEndlessRunCountsForItsHeroAndForTheDay) {
    LevelController& level = LevelController::get_Instance();
    level.mode = GameMode::Endless, level.level = level.lastFinishedLevel = 12, level.roomFinished = true;
    RunEnd::FinishRun(false);
    EXPECT_EQ(GameDataManager::GetBestKind(), std::pair(2, 12));
    EXPECT_EQ(HeroTrackManager::GetDailyState(), HeroTrackManager::Daily::Claimable);
}

TEST_F(RunEndTest, WhoLeavesLosesWhatHeFoundButNotWhatHeDid) {
    const std::string before = Wealth();
    LevelController& level = LevelController::get_Instance();
    level.level = 50, level.roomFinished = true;  // the last boss is beaten
    Find();
    world.Run(0.02s);
    RunEnd::GiveUp();
    EXPECT_TRUE(ConfigTableLoader::GetLevel(2, GameMode::Adventure)->IsOpen());

    Begin();
    level.mode = GameMode::Endless, level.level = level.lastFinishedLevel = 12, level.roomFinished = true;
    Find();
    world.Run(0.02s);
    world.Restart();
    GameRoot::get_Instance().AskToResume();
    world.Click(*PanelManager::Top<MessagePopup>()->cancelButton);
    EXPECT_EQ(GameDataManager::GetBestKind(), std::pair(2, 12));
    EXPECT_FALSE(GameProgress::GetFlag());
    EXPECT_EQ(Wealth(), before);
}

// The game is closed again and again, at any moment, and the run goes on with all it had.
TEST_F(RunEndTest, ARunSurvivesEveryRestart) {
    std::mt19937 random(3);
    int highest = 0;
    for (int restarts = 0; restarts < 20; ++restarts) {
        Hero().attack.baseValue = 200;
        SimplePlayer(world).Play(std::chrono::milliseconds(20 * (random() % 1200)));
        Hero().SetHp(std::max(Hero().hp, 100));
        world.Run(0.02s);
        if (LevelController::get_Instance().level < 0) continue;  // between two rooms
        const RunRecord before = RunRecord::Now();
        world.Restart();
        Begin();
        const RunRecord after = RunRecord::Now();
        EXPECT_EQ(after.state.level, before.state.level);
        EXPECT_EQ(after.state.visitedRooms, before.state.visitedRooms);
        EXPECT_EQ(after.gains.runCoins, before.gains.runCoins);
        EXPECT_EQ(after.gains.totalExp, before.gains.totalExp);
        EXPECT_EQ(after.abilities, before.abilities);
        EXPECT_EQ(after.items, before.items);
        EXPECT_EQ(after.equipment, before.equipment);
        EXPECT_GE(after.hp, before.hp);
        EXPECT_EQ(after.ending, RunRecord::None);
        highest = std::max(highest, after.state.level);
    }
    EXPECT_GT(highest, 0);
}
