#include "game/progress/run_start.h"
#include "game/level/run_end.h"
#include "game/level/run_record.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/hero_guests.h"
#include "game/progress/item_ids.h"
#include "game/run/game_root.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "tests/test_world.h"

namespace {
class RunStartTest : public testing::Test {
protected:
    RunStartTest() { world.Run(0.1s); }  // by then it knows the time

    static std::string Wealth() {
        return fmt::format("{} energy, {} gems, {} tickets", GameDataManager::GetEnergy().get_Value(),
                           GameDataManager::GetGems(), GameDataManager::GetItemCount(ItemIds::Ticket));
    }
    static void Reach(int chapter, int room, GameMode mode = GameMode::Adventure) {
        for (int each = 1; each < chapter; ++each) GameDataManager::RecordLevelProgress(each, 50, mode);
        GameDataManager::RecordLevelProgress(chapter, room, mode);
    }

    TestWorld world;
};
}

TEST_F(RunStartTest, EachSeriesTakesItsPriceWhereItIsOpen) {
    Reach(3, 49);
    ConfigTableLoader::CompleteLevel(1, GameMode::Hard);  // by whatever mistake
    EXPECT_EQ(BuyRun({GameMode::Hard, 1}), RunAnswer::Locked);
    Reach(3, 50);
    const struct {
        RunChoice choice;
        RunAnswer answer;
        int energy;  // that is left
    } cases[] = {
        {{GameMode::Adventure, 5}, RunAnswer::Locked, 20},
        {{GameMode::Adventure, 99}, RunAnswer::Locked, 20},
        {{GameMode::Adventure, 4}, RunAnswer::Started, 15},
        {{GameMode::Adventure, 1}, RunAnswer::Started, 10},
        {{GameMode::Heroic, 1}, RunAnswer::Locked, 10},
        {{GameMode::Endless, 1}, RunAnswer::Locked, 10},
        {{GameMode::Adventure, 4, true}, RunAnswer::Started, 5},  // it is not finished, so it is no replay
        {{GameMode::Hard, 2}, RunAnswer::TooDear, 5},
        {{GameMode::Adventure, 3, true}, RunAnswer::Started, 5},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(BuyRun(each.choice), each.answer) << each.choice.chapter;
        EXPECT_EQ(GameDataManager::GetEnergy().get_Value(), each.energy) << each.choice.chapter;
    }
    EXPECT_TRUE(GameDataManager::get_Instance().levelRewardsOff);
    EXPECT_EQ(GameDataManager::get_Instance().savedIntA, 3);
    EXPECT_EQ(DayCounterKeys::GetToday(Counter::LevelStartsMode0), 3);  // no task counts a free replay

    GameDataManager::AddRegenResource(5, false);
    EXPECT_EQ(BuyRun({GameMode::Hard, 2}), RunAnswer::Started);
    EXPECT_EQ(Wealth(), "0 energy, 0 gems, 0 tickets");
    EXPECT_EQ(GameRoot::get_Instance().mode, GameMode::Hard);
    EXPECT_FALSE(GameDataManager::get_Instance().levelRewardsOff);
}

TEST_F(RunStartTest, EveryChapterHasThePriceOfItsSeriesAndCanBeReplayedForNothing) {
    ConfigTableLoader::CompleteAllLevels();
    GameDataManager::AddRegenResource(1000, false);
    for (const GameMode mode : chapterModes)
        for (const auto& [chapter, row] : DataTable<LevelRow>::get_Rows()) {
            const int energy = GameDataManager::GetEnergy().get_Value(), price = mode == GameMode::Adventure ? 5 : 10;
            EXPECT_EQ(BuyRun({mode, chapter}), RunAnswer::Started);
            EXPECT_EQ(GameDataManager::GetEnergy().get_Value(), energy - price);
            EXPECT_FALSE(GameDataManager::get_Instance().levelRewardsOff);
            EXPECT_EQ(BuyRun({mode, chapter, true}), RunAnswer::Started);
            EXPECT_EQ(GameDataManager::GetEnergy().get_Value(), energy - price);
            EXPECT_TRUE(GameDataManager::get_Instance().levelRewardsOff);
        }
}

TEST_F(RunStartTest, NothingOfAnOlderRunComesAlong) {
    RunRecord older;
    older.heroKind = HeroId::Lamplighter;
    SaveStore::Save("run", older);
    EXPECT_TRUE(GameProgress::GetFlag());
    EXPECT_EQ(BuyRun({GameMode::Adventure, 2}), RunAnswer::Locked);
    EXPECT_TRUE(GameProgress::GetFlag());
    EXPECT_EQ(BuyRun({}), RunAnswer::Started);
    EXPECT_FALSE(GameProgress::GetFlag());
}

TEST_F(RunStartTest, AHarderChapterWantsTheSameOneDoneInTheSeriesBefore) {
    Reach(3, 50);
    Reach(3, 50, GameMode::Hard);
    EXPECT_TRUE(CanPlay(GameMode::Hard, 3));
    EXPECT_FALSE(CanPlay(GameMode::Hard, 4));  // open by itself
    Reach(4, 50);
    EXPECT_TRUE(CanPlay(GameMode::Hard, 4));
}

TEST_F(RunStartTest, EndlessPlayIsFreeOnceADayThenTakesTicketsAndMoreAndMoreGems) {
    Reach(4, 50);
    TableRegistry<HeroRecord>::Get(HeroId::Lamplighter)->sequenceActive = false;
    TableRegistry<HeroRecord>::Get(HeroId::Lamplighter)->Save();
    GameDataManager::AddGems(1000, false);
    GameDataManager::AddItem(ItemIds::Ticket, 1, false);
    const auto play = [] {
        EXPECT_EQ(BuyRun({.mode = GameMode::Endless}), RunAnswer::Started);
        return Wealth();
    };
    EXPECT_EQ(play(), "20 energy, 1000 gems, 1 tickets");
    EXPECT_EQ(play(), "20 energy, 1000 gems, 0 tickets");
    for (const int gems : {950, 850, 700, 500, 300, 100})
        EXPECT_EQ(play(), fmt::format("20 energy, {} gems, 0 tickets", gems));
    EXPECT_EQ(BuyRun({.mode = GameMode::Endless}), RunAnswer::TooDear);
    EXPECT_EQ(DayCounterKeys::GetToday(Counter::Mode1StartsHero2), 8);

    Service<Clock>().date += 86400;
    world.Restart();
    EXPECT_EQ(BuyRun({.mode = GameMode::Endless}), RunAnswer::NoTime);
    world.Run(0.1s);
    EXPECT_EQ(play(), "20 energy, 100 gems, 0 tickets");
    EXPECT_EQ(GetRunPrice({.mode = GameMode::Endless}).count, 50);
}

TEST_F(RunStartTest, AnEndlessRunThatEndsInTheIntroductionCostsNothing) {
    Reach(4, 50);
    DayCounterKeys::Add(Counter::LevelStartsMode1);  // the day's free one is over
    GameDataManager::AddGems(150, false);
    for (const int tickets : {1, 0}) {
        GameDataManager::AddItem(ItemIds::Ticket, tickets - GameDataManager::GetItemCount(ItemIds::Ticket), false);
        for (const bool isTaught : {true, false}) {
            const std::string before = Wealth();
            EXPECT_EQ(BuyRun({.mode = GameMode::Endless}), RunAnswer::Started);
            const std::string paid = Wealth();
            EXPECT_NE(paid, before);
            GameRoot::get_Instance().SwitchStage(1);
            world.Run(1s);
            const auto hero = TableRegistry<HeroRecord>::Get(HeroId::Lamplighter);
            hero->sequenceActive = isTaught;
            tickets > 0 ? RunEnd::GiveUp() : void(RunEnd::FinishRun(false));
            EXPECT_EQ(Wealth(), isTaught ? before : paid);
            hero->sequenceActive = true;
        }
    }
}

// The game is closed behind the loading panel. Whoever then leaves that run has paid for nothing.
TEST_F(RunStartTest, ARunOfWhichNoRoomWasSeenCostsNothing) {
    constexpr int guest = HeroId::Jester;
    ConfigTableLoader::CompleteAllLevels();
    TableRegistry<HeroRecord>::Get(guest)->sequenceActive = false;
    TableRegistry<HeroRecord>::Get(guest)->Save();
    GameDataManager::AddGems(1000, false);
    GameDataManager::AddItem(ItemIds::Ticket, 1, false);
    const auto all = [] {
        std::string text = fmt::format("{}, guest {}, endless for {}", Wealth(), HeroGuests::IsInvited(guest),
                                       GetRunPrice({.mode = GameMode::Endless}).count);
        for (const Counter each : {Counter::LevelStartsMode0, Counter::LevelStartsMode1, Counter::LevelStartsMode2,
                                   Counter::Mode1StartsHero5, Counter::GemsSpent, Counter::GemsEarned})
            text += fmt::format(", {}", DayCounterKeys::GetTotal(each));  // tasks and achievements pay for these
        return text;
    };
    const RunChoice choices[] = {
        {GameMode::Adventure, 2}, {GameMode::Hard, 2}, {GameMode::Endless}, {GameMode::Endless}, {GameMode::Endless}};
    for (const RunChoice& choice : choices)
        for (const bool isSeen : {false, true}) {
            HeroGuests::Invite(guest);
            GameDataManager::SelectItem(guest);
            const std::string before = all();
            EXPECT_EQ(BuyRun(choice), RunAnswer::Started);
            GameRoot::get_Instance().SwitchStage(choice.chapter);
            const std::string paid = all();
            world.Run(isSeen ? 1s : 0.3s);
            world.Restart();
            GameRoot::get_Instance().AskToResume();
            world.Click(*PanelManager::Top<MessagePopup>()->cancelButton);
            world.Run(0.1s);
            world.Restart();
            world.Run(0.1s);
            EXPECT_EQ(all(), isSeen ? paid : before);
        }
}
