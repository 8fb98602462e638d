/*
 * Covers what the game keeps between launches: seen notices, versions, the player's id, launch
 * count and a drawn sample flag. A restart of the TestWorld, or a second call of SetUp or Prepare,
 * stands for the next launch, and the stored values are then compared with the fresh ones. The
 * remaining tests deal with a value that glides to its target, with saving a screenshot and with
 * clearing a flag when the save index is flushed.
 */
#include "engine/base/assets.h"
#include "engine/system/files.h"
#include "game/data/player/saved_data_manager.h"
#include "game/data/player/smooth_value.h"
#include "game/data/program/app.h"
#include "game/data/program/sample_flag.h"
#include "game/data/program/settings_values.h"
#include "game/framework/per_frame_callbacker.h"
#include "tests/test_world.h"

#include <fmt/chrono.h>

#include <filesystem>

TEST(SavedDataManager, TellsAFreshInstallFromAnUpdatedOne) {
    TestWorld world;
    // One digit for each notice in this order, so "100" means that welcome alone is new.
    const auto news = [] {
        std::string text;
        for (const char* notice : {"welcome", "endless_mode", "nothing"})
            text += SavedDataManager::IsNew(notice) ? '1' : '0';
        return text;
    };
    EXPECT_EQ(news(), "100");
    EXPECT_EQ(SavedDataManager::GetFirstVersion(), 1);
    world.Run(0.1s);
    world.Restart();
    EXPECT_EQ(news(), "100");

    // The save is already there when the table gains party with initialState 2, and the notice has
    // to count as new for it.
    Service<Assets>().Add("tables/notices.json", R"({"welcome": {"initialState": 1}, "party": {"initialState": 2}})");
    Service<SavedDataManager>().SetUp();  // an update brings a notice
    EXPECT_TRUE(SavedDataManager::IsNew("party"));
    SavedDataManager::MarkSeen("party");
    // The table has no such notice, and marking it must do no harm.
    SavedDataManager::MarkSeen("nothing");
    EXPECT_FALSE(SavedDataManager::IsNew("party"));

    // SetUp compares the running version with the stored one: 1 moves to the previous version and
    // 2 becomes the current.
    const_cast<VersionInfo&>(ResourceVersion::get_Current()).major = 2;
    Service<SavedDataManager>().SetUp();
    EXPECT_EQ(SavedDataManager::GetPreviousVersion(), 1);
    EXPECT_EQ(SavedDataManager::GetCurrentVersion(), 2);
}

TEST(SettingsValues, KnowsThePlayerAgain) {
    TestWorld world;
    const std::string id = SettingsValues::GetPlayerId();
    // Without an account the name is the first seven characters of the id, and the combined id is
    // the id alone.
    EXPECT_EQ(SettingsValues::GetDisplayName(), id.substr(0, 7));
    EXPECT_EQ(SettingsValues::GetCombinedId(), id);
    world.Run(0.1s);
    world.Restart();
    SettingsValues& values = Service<SettingsValues>();
    EXPECT_EQ(SettingsValues::GetPlayerId(), id);
    EXPECT_EQ(values.launchCount, 2);
    // With an account its name is shown, and its id is added after a slash.
    values.findAccount = [](int) { return std::optional(SettingsValues::Account{"77", "Ada"}); };
    EXPECT_EQ(SettingsValues::GetCombinedId(), id + "/77");
    EXPECT_EQ(SettingsValues::GetDisplayName(), "Ada");
    // The static calls now reach this second world. Its id differs, so it can't be derived from
    // the machine.
    const TestWorld other;  // on the same machine
    EXPECT_NE(SettingsValues::GetPlayerId(), id);
}

TEST(SettingsValues, SortsPlayersByHowMuchTheyPlay) {
    TestWorld world;
    EXPECT_EQ(SettingsValues::GetTier(0, 7), 0);
    // The result grows with each condition: 8 instead of 7 gives 1, the 5 in front raises that to
    // 11, and 130 minutes of play to 21.
    EXPECT_EQ(SettingsValues::GetTier(0, 8), 1);
    EXPECT_EQ(SettingsValues::GetTier(5, 8), 11);
    PerFrameCallbacker::AddPlayTime(130 * 60);
    EXPECT_EQ(SettingsValues::GetTier(5, 8), 21);
    EXPECT_GE(SettingsValues::GetPlaySecondsToday(), 130 * 60);
}

TEST(SampleFlag, IsDrawnOnce) {
    TestWorld world;
    const bool drawn = SampleFlag::get_Value();
    // The new table would make a fresh draw come out the other way: 0 percent for a true flag, no
    // entry for a false one. So an unchanged value proves that it was stored, and after DeleteAll
    // the draw must flip.
    Service<Assets>().Add("tables/sampling.json", drawn ? R"({"US": {"percent": 0}})" : "{}");
    SampleFlag::Prepare();
    EXPECT_EQ(SampleFlag::get_Value(), drawn);
    SaveStore::DeleteAll();
    SampleFlag::Prepare();
    EXPECT_EQ(SampleFlag::get_Value(), !drawn);
}

TEST(SmoothValue, GlidesToItsTarget) {
    TestWorld world;
    // A positive speed is a distance per second: 2 * 0.02 = 0.04. A negative one takes a share of
    // what is left in each frame of 1/60 s: a quarter of 8, times 1.2 frames, gives 2.4.
    SmoothValue steady(2), soft(-4, 0.5);
    for (SmoothValue* each : {&steady, &soft}) {
        each->useScaledDelta = true;
        each->target = 8;
        each->Start();
    }
    world.Run(0.02s);
    EXPECT_NEAR(steady.current, 0.04, 0.0001);
    EXPECT_NEAR(soft.current, 2.4, 0.001);  // in 1.2 of its frames
    world.Run(1s);
    // After about a second steady has come to roughly 2 of 8, while soft has arrived.
    EXPECT_TRUE(soft.get_IsDone() && !steady.get_IsDone());
    soft.target = 0;
    // Once stopped it ignores the new target and stays exactly at 8.
    soft.Stop();
    world.Run(1s);
    EXPECT_EQ(soft.current, 8);
}

TEST(App, SharesPicturesAmongThePlayersOwn) {
    Stage stage({.asset = "prefabs/units/hero.json", .picture = {90, 160}});
    std::string shown;
    Service<Application>().open = [&](const std::string& folder) { shown = folder; };
    App::ShareScreenshot();
    stage.Run(0.1s);
    ASSERT_EQ(shown, Service<Application>().settings.pictureFolder);
    // The iterator stands on the first entry of the folder, which is the picture just saved.
    const std::filesystem::directory_iterator pictures(shown);
    const std::string today = fmt::format("{:%Y-%m-%d}", fmt::localtime(std::time_t(Clock().date)));
    EXPECT_TRUE(pictures->path().filename().string().starts_with("Lumbrook " + today + ' '));
    // A PNG file carries these letters right after its first byte.
    EXPECT_EQ(ReadFile(pictures->path())->substr(1, 3), "PNG");
}

TEST(App, FlagOfTheSaveGoesWhenItIsRestored) {
    // The flag has to be cleared even while saving is switched off.
    for (const bool saving : {true, false}) {
        TestWorld world;
        App::SetSavedFlag();
        EXPECT_TRUE(App::GetSavedFlag());
        SaveStore::SetSavingEnabled(saving);
        App::FlushSaveIndex();
        // The fallback is true, so false can only come from a stored value and not from a missing
        // one.
        EXPECT_FALSE(SaveStore::Load<bool>("saved_flag", true));
        // The setter returns the former state, which shows that the flush left it as it was. It
        // also turns saving on again for the next round.
        EXPECT_EQ(SaveStore::SetSavingEnabled(true), saving);
    }
}
