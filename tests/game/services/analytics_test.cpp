/*
 * Drives the analytics calls, and the game code that leads to them, and compares the events that
 * come out as text. The fixture listens to both signals of the service and appends to one string:
 * a plain event as name=value, a server event in brackets. After empties that string, makes the
 * call and returns what was added, so a test sees the events of that call alone. Counts and
 * once-only marks outlive a call and even a restart, so the order of the calls within a test
 * matters.
 */
#include "game/services/analytics.h"
#include "game/combat/units/entity_list.h"
#include "game/level/run_end.h"
#include "game/progress/game_data_manager.h"
#include "game/run/level_controller.h"
#include "tests/game/skip_time.h"
#include "tests/test_world.h"

namespace {
class AnalyticsTest : public testing::Test {
protected:
    // Which events a call brings, with their values.
    template <class Call>
    std::string After(const Call& call) {
        events.clear();
        call();
        return events;
    }
    void Listen() {
        world.Root();
        // A value that is empty leaves out the equals sign. The blank at the end parts the events,
        // so each expected text ends with one too.
        Service<Analytics>().onEvent.Add({}, [this](const std::string& name, const std::string& value) {
            events += name + (value.empty() ? "" : "=" + value) + " ";
        });
        Service<Analytics>().onServerEvent.Add({}, [this](const std::string& name) { events += "[" + name + "] "; });
    }
    void SetUp() override { Listen(); }

    TestWorld world;
    std::string events;
};
}

TEST_F(AnalyticsTest, MilestonesAreToldOnce) {
    // The rows share one world and run in this order, so a mark set by an earlier row still holds
    // for a later one. "Hard-1-10_" shows that the level is found behind other separators and
    // before a trailing one; texts without a number bring no event.
    const std::pair<const char*, const char*> levels[] = {
        {"Adventure_1_3", "level_3 "}, {"Adventure_2_3", ""}, {"Hard_1_2", ""}, {"Hard-1-10_", "level_10 "},
        {"Adventure_1_11", ""},        {"no number", ""},     {"", ""}};
    for (const auto& [level, told] : levels) EXPECT_EQ(After([&] { Analytics::LevelFinish(level); }), told) << level;
    EXPECT_EQ(After([] { Analytics::ReportPlayerLevel(5); }), "player_level_5 ");
    EXPECT_EQ(After([] { Analytics::ReportPlayerLevel(5); }), "");
    // Silent although 6 is new: not every level is a milestone.
    EXPECT_EQ(After([] { Analytics::ReportPlayerLevel(6); }), "");
}

TEST_F(AnalyticsTest, CountsAds) {
    const auto show = [] { Analytics::OnAdEvent(AdFormat::RewardedVideo); };
    const auto end = [] { Analytics::OnAdRewardEvent(AdFormat::RewardedVideo, "wheel"); };
    // Four shows go unheard, so the next one is the fifth and brings the milestone; the sixth is
    // told to the server alone.
    for (int i = 0; i < 4; ++i) show();
    EXPECT_EQ(After(show), "videos_shown_5 [video_shown] ");
    EXPECT_EQ(After(show), "[video_shown] ");
    for (int i = 0; i < 17; ++i) end();
    EXPECT_EQ(After(end), "ad_completed_1=wheel ad_completed=wheel videos_completed_18 [video_completed] ");
    EXPECT_TRUE(Analytics::HasLoggedOnce("videos_18"));
    // The third format is reported as completed but leaves the count of videos at 18, as the
    // checks after the restart confirm.
    EXPECT_EQ(After([] { Analytics::OnAdRewardEvent(AdFormat::Third, "x"); }), "ad_completed_3=x ad_completed=x ");
    Analytics::OnAdEvent(AdFormat::Interstitial);

    world.Restart();
    // 4 + 1 + 1 rewarded videos were shown and 17 + 1 were completed; all of it must come back
    // from the save.
    EXPECT_EQ(Analytics::GetRewardedShown(), 6);
    EXPECT_EQ(Analytics::GetInterstitialShown(), 1);
    EXPECT_EQ(Analytics::GetSavedCount(), 18);
    EXPECT_EQ(Analytics::GetTodayCount(), 18);
    // The reset takes the once-only marks along with the counts, so the milestones can be told
    // again.
    Analytics::ResetCounters();
    EXPECT_EQ(Analytics::GetSavedCount(), 0);
    EXPECT_FALSE(Analytics::HasLoggedOnce("videos_18"));
}

TEST_F(AnalyticsTest, AStepCanBeTheFirstOnlyOnce) {
    EXPECT_TRUE(Analytics::LogSceneEvent("bridge", true, false));
    EXPECT_FALSE(Analytics::LogSceneEvent("bridge", true, false));
    EXPECT_EQ(After([] { Analytics::LogSceneEvent("bridge", false, false); }), "step=bridge ");
    // Without the flag the name must match as a whole; with it, a part of "bridge" is enough.
    EXPECT_FALSE(Analytics::HasLoggedOnce("brid"));
    EXPECT_TRUE(Analytics::HasLoggedOnce("brid", true));
}

TEST_F(AnalyticsTest, DaysAreCountedOnce) {
    world.Run(0.1s);
    EXPECT_EQ(Analytics::GetDayIndex(), 1);
    EXPECT_EQ(After([] { Analytics::Init(false); }), "session ");
    // 86400 seconds are one whole day, which takes the index from 1 to 2.
    SkipTime(86400);
    EXPECT_EQ(After([&] { Analytics::Init(false), world.Run(0.1s); }), "session day_2 [session_start] ");
    EXPECT_EQ(Analytics::GetDaysSinceFirst(), 2);
}

TEST_F(AnalyticsTest, TellsHowFarThePlayerComes) {
    Service<Scene>().Load("scenes/run.json");
    world.Run(1s);
    LevelController& run = LevelController::get_Instance();
    run.level = 3;
    run.roomFinished = false;
    EntityList::get_Instance().units.clear();
    // The event is searched for rather than compared, as the cleared room may bring others
    // besides.
    EXPECT_NE(After([&] { run.OnRoomCleared(); }).find("level_3 "), std::string::npos);
    run.level = 4;
    EXPECT_NE(After([&] { run.NextRoom(); }).find("level_5 "), std::string::npos) << "only a stranger waits there";
    run.mode = GameMode::Endless;
    run.level = 7;
    run.roomFinished = false;
    EXPECT_EQ(After([&] { run.OnRoomCleared(); }).find("level_7 "), std::string::npos) << "these are no chapters";

    // The expected value has six numbered places, each with a dash, and is looked for among the
    // other events of the finished run.
    run.lastFinishedLevel = 600;
    EXPECT_NE(After([] { RunEnd::FinishRun(false); }).find("endless_gear=1:-;2:-;3:-;4:-;5:-;6:-; "),
              std::string::npos);

    GameDataManager& player = GameDataManager::get_Instance();
    for (const int hero : {1, 2, 2}) GameDataManager::Count(player.startsByHero, hero);
    const int level = player.playerLevel.Value().level, runs = GameDataManager::CountStarts();
    // The finished chapter tells one start fewer than the new player level does below, although no
    // run begins in between.
    EXPECT_EQ(After([] { GameDataManager::RecordLevelProgress(1, 50, GameMode::Adventure); }),
              fmt::format("chapter_finished=1,{},{} ", level, runs - 1));
    EXPECT_EQ(After([] { GameDataManager::AddExperience(GameDataManager::GetExperienceNeeded()); }),
              fmt::format("player_level={},{} ", level + 1, runs));
    // One large sum carries the player over several levels at once; the mark of level 16 must not
    // be skipped on the way.
    GameDataManager::AddExperience(100'000);
    EXPECT_TRUE(Analytics::HasLoggedOnce("player_level_16"));
}

TEST_F(AnalyticsTest, KnowsNewQuickAndReturnedPlayers) {
    enum { New = 0, Quick = 2, Returned = 3 };
    const auto after = [](int levels) {
        while (levels-- > 0) GameDataManager::AddExperience(GameDataManager::GetExperienceNeeded());
        return SaveStore::Load<int>("player_segment");
    };
    EXPECT_EQ(after(1), New);
    EXPECT_EQ(after(1), Quick);
    world.Restart();
    EXPECT_EQ(after(1), Returned);
}
