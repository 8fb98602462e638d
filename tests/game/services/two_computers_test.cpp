/*
 * Plays one player's game on two computers that share a folder, and checks that the longer game
 * wins and no good save is lost. Each computer is a TestWorld of its own; SitDownAt restarts one
 * and makes it the current one, on which Play, Quit, Keep and Take then work. Keep uploads the
 * save and Take downloads it, and a downloaded game shows only after the next start. The disk goes
 * away and comes back by renaming the folder to the drawer and back.
 */
#include "engine/side_world.h"
#include "game/combat/hero/player_controller.h"
#include "game/data/player/counter_store.h"
#include "game/data/player/game_progress.h"
#include "game/framework/app_bootstrap.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/level/run_end.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/save/disk_writer.h"
#include "game/save/kept_saves.h"
#include "game/save/save_archive.h"
#include "game/save/scramble.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "tests/test_world.h"

#include <nlohmann/json.hpp>

#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

namespace {
using Upload = CloudSaveManager::Upload;

// A player with two computers, and a folder that both see. He sits at one of them at a time.
class TwoComputers : public testing::Test {
protected:
    TwoComputers() {
        fs::create_directory(folder);
        std::ofstream(folder + "/player.json") << R"({ "id": "7", "name": "Ada" })";
    }

    // Restarts the computer, so whatever isn't saved by now is gone. The five seconds leave time
    // for it to sign in by itself.
    void SitDownAt(TestWorld& computer) {
        computer.Restart();
        at = &computer;
        at->Run(5s);
    }
    // The play time is added at once instead of being waited for; the short run then lets the game
    // work with it.
    void Play(double seconds) { PerFrameCallbacker::AddPlayTime(seconds), at->Run(0.1s); }
    void Quit() {  // and the account is up to date
        // Only tells the game that it is about to close; the world itself goes on until somebody
        // sits down at it again.
        Service<Application>().onQuit.Send();
        at->Run(0.1s);
    }

    // The player has signed in here once. From then on the computer knows where his folder is.
    void SignIn(TestWorld& computer) {
        SitDownAt(computer);
        const std::string file = Application::PersistentPath() + "/services/brindlekit.json";
        // With exceptions turned off, a missing or broken file gives a discarded value, and an
        // empty object takes its place. Other entries of the file are kept.
        auto known = nlohmann::ordered_json::parse(std::ifstream(file), nullptr, false);
        if (known.is_discarded()) known = nlohmann::ordered_json::object();
        known["PlayerFolder"] = folder;
        // The stream is a temporary and closes at the end of this line, so the file is whole
        // before the restart reads it.
        std::ofstream(file) << known;
        SitDownAt(computer);
        ASSERT_TRUE(CloudSaveManager::IsSignedIn());
    }
    void PlayWithTheJester() {  // for an hour, in the middle of a run
        GameDataManager::AddCoins(777, false);
        GameDataManager::UnlockRecord(HeroId::Jester);
        RunRecord run;
        run.heroKind = HeroId::Jester;
        run.state.level = 4;
        SaveStore::Save("run", run);
        Play(3600);
    }
    Upload Keep() {
        // Stays empty until the answer comes; value() throws if three seconds weren't enough, so a
        // lost answer fails the test instead of passing for a result.
        std::optional<Upload> answer;
        CloudSaveManager::UploadSave([&](Upload result) { answer = result; }, false);
        at->Run(3s);
        return answer.value();
    }
    bool Take() {
        std::optional<bool> answer;
        CloudSaveManager::DownloadSave([&](bool success) { answer = success; }, false);
        at->Run(3s);
        return answer.value();
    }

    // Must come first: the paths below are built from it, and it is destroyed after both worlds,
    // which may still write there.
    const TemporaryFolder home;
    const std::string folder = home.path + "/Lumbrook", drawer = home.path + "/.drawer";
    const Stage::Settings settings = {.withLibrary = true};
    TestWorld desk{settings}, laptop{settings};
    TestWorld* at = nullptr;
};
}  // namespace

TEST_F(TwoComputers, GoOnWithTheLongerGame) {
    SignIn(desk);
    PlayWithTheJester();
    const std::int64_t coins = GameDataManager::GetCoins();
    Quit();

    SignIn(laptop);
    Play(60);
    // 60 seconds here against 3600 in the folder: the shorter game must not replace the longer
    // one.
    EXPECT_EQ(Keep(), Upload::CloudIsAhead);
    EXPECT_GE(CloudSaveManager::GetCloudPlayTime(), 3600);
    ASSERT_TRUE(Take());
    // The game that still runs writes over nothing, and uploads nothing.
    GameDataManager::AddCoins(5, false);
    Quit();
    SitDownAt(laptop);
    EXPECT_EQ(GameDataManager::GetCoins(), coins);
    EXPECT_TRUE(GameDataManager::HasIdInList(HeroId::Jester));
    EXPECT_TRUE(GameProgress::GetFlag()) << "the run can't go on";
    EXPECT_TRUE(CloudSaveManager::IsSignedIn()) << "the computer remembers the place, not the save";

    // Both play without the folder.
    fs::rename(folder, drawer);
    Play(100);
    GameDataManager::AddCoins(1, false);
    SitDownAt(desk);
    EXPECT_FALSE(CloudSaveManager::IsSignedIn());
    Play(5000);
    GameDataManager::AddCoins(2, false);
    Quit();
    EXPECT_FALSE(fs::exists(folder)) << "something was written where the disk isn't";

    fs::rename(drawer, folder);
    SitDownAt(desk);
    // The desk's 8600 seconds are ahead of the 3600 in the folder, so its copy is accepted.
    EXPECT_EQ(Keep(), Upload::Done);
    SitDownAt(laptop);
    EXPECT_EQ(GameDataManager::GetCoins(), coins + 1);
    EXPECT_EQ(Keep(), Upload::CloudIsAhead);
    ASSERT_TRUE(Take());
    SitDownAt(laptop);
    EXPECT_EQ(GameDataManager::GetCoins(), coins + 2);
    // Each of the two downloads has put the game it replaced aside.
    ASSERT_EQ(SaveStore::Kept().GetNames().size(), 2u);
    // The last one kept is the laptop's own game with the one extra coin.
    ASSERT_TRUE(SaveStore::BringBack(SaveStore::Kept().GetNames().back()));
    SitDownAt(laptop);
    EXPECT_EQ(GameDataManager::GetCoins(), coins + 1);
    EXPECT_EQ(SaveStore::Kept().GetNames().size(), 2u) << "the other one is kept instead";
}

TEST_F(TwoComputers, TakeOnlyWholeGamesOfTheirOwn) {
    SignIn(desk);
    EXPECT_FALSE(Take()) << "there is none";
    // The version is raised just for the export and then set back, which gives an archive that
    // looks as if a newer game had made it.
    SaveStore::Save("app_version", std::string("99.0.0"));
    const std::string newer = SaveArchive::ExportAll().value();
    SaveStore::Save("app_version", Application::Version());
    GameDataManager::AddCoins(7, false);
    const std::int64_t coins = GameDataManager::GetCoins();
    EXPECT_FALSE(CloudSaveManager::ImportArchiveBytes(newer).success);
    // Each text fails in its own way: no header, nothing behind it, 256 where a byte ends at 255,
    // or four digits that can't be cut into threes.
    for (const char* each : {"", "0", "no header", "5|", "3600|256", "3600|0012", "3600|001255", "3600| 01  7"})
        EXPECT_FALSE(CloudSaveManager::ApplyDownloadedSave(each).success) << each;
    // By its header this copy is far longer than the game here, but its content can't be read, so
    // the length must not protect it from the upload.
    Brindlekit::PlayerAccount::Instance().SetText("save", "9999999|001");
    Brindlekit::PlayerAccount::Instance().SaveCloud();
    EXPECT_EQ(Keep(), Upload::Done) << "a copy that nobody can take is ahead";
    // After a download that worked, the running game saves nothing more. That this save succeeds
    // shows that the refused ones left no trace.
    EXPECT_TRUE(SaveStore::Save("still", 1));
    EXPECT_TRUE(SaveStore::Kept().GetNames().empty());
    EXPECT_EQ(GameDataManager::GetCoins(), coins);

    // The marker is the one short text that is accepted: it begins a new game, and the old one is
    // kept aside.
    ASSERT_TRUE(CloudSaveManager::ApplyDownloadedSave(CloudSaveManager::resetMarker).success);
    SitDownAt(desk);
    EXPECT_LT(GameDataManager::GetCoins(), coins);
    EXPECT_EQ(SaveStore::Kept().GetNames().size(), 1u);
}

// Somebody deletes his save while he plays, or throws it into the wastebasket.
TEST_F(TwoComputers, KeepTheGoodCopyOfADeletedSave) {
    SignIn(desk);
    GameDataManager::AddCoins(777, false);
    const std::int64_t coins = GameDataManager::GetCoins();
    Play(3600);
    Quit();
    const std::string save = Application::PersistentPath() + "/save";
    // The folder is removed, moved away, or left in place but emptied. All three must be noticed.
    const std::function<void()> deletions[] = {
        [&] { fs::remove_all(save); },
        [&] { fs::rename(save, home.path + "/wastebasket"); },
        [&] {
            for (const fs::path& file : fs::directory_iterator(save)) fs::remove(file);
        },
    };
    for (const auto& deletion : deletions) {
        deletion();
        Play(3600);
        // The game in memory is longer than the copy now, but its save is gone, so it must not go
        // over the good one.
        EXPECT_EQ(Keep(), Upload::Failed);
        EXPECT_TRUE(PanelManager::Top<MessagePopup>()) << "nobody has told him";
        EXPECT_FALSE(SaveStore::Save("coins", 5));
        Quit();
        // Closing must not put a fragment of the save back where the player has deleted it.
        EXPECT_TRUE(!fs::exists(save) || fs::is_empty(save));

        SitDownAt(desk);  // a new game
        // The first start makes the new game, and from the second one on it signs in by itself.
        SitDownAt(desk);
        EXPECT_LT(GameDataManager::GetCoins(), coins);
        EXPECT_EQ(Keep(), Upload::CloudIsAhead);
        ASSERT_TRUE(Take());
        SitDownAt(desk);
        // Each round ends with the good game restored, which the next deletion starts from.
        EXPECT_EQ(GameDataManager::GetCoins(), coins);
    }
    // Here only the files of one key are lost, in all their versions, and the rest of the save
    // still stands. That is no deleted save, so the upload goes on.
    for (const char* version : DiskWriter::versions) fs::remove(save + '/' + FileNameForKey("coins") + version);
    EXPECT_EQ(Keep(), Upload::Done) << "the game still knows what stood in a lost file";
}

// The disk is away for one copy, comes late, or is somebody else's of the same name.
TEST_F(TwoComputers, CopyAgainAsSoonAsTheDiskIsBack) {
    const auto copiedTime = [] { return CloudSaveManager::GetCloudPlayTime(); };
    SignIn(desk);
    Play(1000);
    fs::rename(folder, drawer);
    EXPECT_EQ(Keep(), Upload::Failed);
    EXPECT_FALSE(CloudSaveManager::IsSignedIn());
    fs::rename(drawer, folder);
    // No restart here: the running game has to find the folder again by itself.
    at->Run(10s);
    EXPECT_EQ(Keep(), Upload::Done);
    EXPECT_GE(copiedTime(), 1000) << "nobody has made up for the copy that failed";

    SitDownAt(desk);
    Play(1000);
    fs::rename(folder, drawer);
    SitDownAt(desk);
    fs::create_directory(folder);
    // The same path, but another player's id. The twenty seconds give the game time to try it, and
    // it must neither sign in nor write there.
    std::ofstream(folder + "/player.json") << R"({ "id": "8", "name": "Bob" })";
    at->Run(20s);
    EXPECT_FALSE(CloudSaveManager::IsSignedIn());
    Quit();
    EXPECT_FALSE(fs::exists(folder + "/computers")) << "Bob got her game";
    // Bob's folder has to go first, as a folder can't be renamed onto one that holds files.
    fs::remove_all(folder);
    fs::rename(drawer, folder);
    at->Run(10s);  // and the copy is made by itself
    SignIn(laptop);
    EXPECT_EQ(Keep(), Upload::CloudIsAhead);
    // 1000 seconds were copied before and 1000 were played while the disk was away, so the copy
    // must have been made up without anybody asking for it.
    EXPECT_GE(copiedTime(), 2000);
}

TEST_F(TwoComputers, CopyOnlyWhatCountsElsewhere) {
    SignIn(desk);
    // Thirty old days of counters, to see that a copy leaves most of them behind.
    for (int day = 20'000; day < 20'030; ++day) SaveStore::Save(fmt::format("counters_{}", day), day);
    SaveStore::Save("account_token", std::string("secret"));
    const std::string device = SaveStore::Load<std::string>("device_id");
    SitDownAt(desk);
    CounterStore::Add("video", 1);
    // The thirty old days are all still here, and the video counted just now adds to them.
    EXPECT_GT(SaveStore::GetKeysFrom("counters_").size(), 30u);
    Play(100);
    ASSERT_EQ(Keep(), Upload::Done);
    SignIn(laptop);
    ASSERT_TRUE(Take());
    SitDownAt(laptop);
    EXPECT_EQ(CounterStore::Get("video"), 1);
    EXPECT_LE(SaveStore::GetKeysFrom("counters_").size(), 8u);
    EXPECT_EQ(SaveStore::Load<std::string>("account_token"), "");
    // The id of the desk goes along with the save, while the account token stays behind.
    EXPECT_EQ(SaveStore::Load<std::string>("device_id"), device);

    SaveStore::Save("app_version", std::string("99.0.0"));
    SitDownAt(laptop);
    Play(100);
    EXPECT_EQ(Keep(), Upload::Failed) << "a newer Lumbrook owns this save";
}

TEST_F(TwoComputers, ShareWhatWasWonWithoutTheDisk) {
    SignIn(desk);
    fs::rename(folder, drawer);
    // Three scores are won while the disk is away, the best of them last. They must wait in the
    // save and reach the folder at the next start.
    CloudSaveManager::SubmitScore("endless_all", 12, {});
    CloudSaveManager::SubmitScore("endless_all", 8, {});
    DayCounterKeys::Add(Counter::BossRoomsCleared);
    at->Run(0.1s);
    EXPECT_FALSE(CloudSaveManager::IsSignedIn());
    CloudSaveManager::SubmitScore("endless_all", 15, {});
    fs::rename(drawer, folder);

    SitDownAt(desk);  // signs in by itself
    ASSERT_TRUE(CloudSaveManager::IsSignedIn());
    SignIn(laptop);
    std::int64_t best = 0;
    CloudSaveManager::LoadLeaderboard(
        "endless_all", [&](bool, const CloudSaveManager::Entries& all) { best = all.at(0).score; }, true);
    at->Run(0.1s);
    EXPECT_EQ(best, 15);
    EXPECT_EQ(CloudSaveManager::GetOwnScore(), 15);
    std::string achievements;
    // The whole folder is searched, so the test needn't know where the file lies. Reading up to a
    // zero character takes in all its lines at once.
    for (const auto& file : fs::recursive_directory_iterator(folder))
        if (file.path().filename() == "achievements.json") std::getline(std::ifstream(file.path()), achievements, '\0');
    EXPECT_NE(achievements.find("lumbrook.boss_1"), achievements.npos);
}

TEST_F(TwoComputers, KeepWhatWasOnItsWayToASleepingDisk) {
    SignIn(desk);
    fs::rename(folder, drawer);
    CloudSaveManager::SubmitScore("endless_all", 12, {});
    DayCounterKeys::Add(Counter::BossRoomsCleared);
    // No frame has run since the folder went away, so neither the score nor the achievement has
    // had an answer when the game is started again.
    fs::rename(drawer, folder);

    SitDownAt(desk);  // it has closed before any answer
    std::int64_t best = 0;
    CloudSaveManager::LoadLeaderboard(
        "endless_all", [&](bool, const CloudSaveManager::Entries& all) { best = all.at(0).score; }, true);
    at->Run(0.1s);
    EXPECT_EQ(best, 12);
    EXPECT_TRUE(Brindlekit::PlayerAccount::Instance().IsUnlocked("lumbrook.boss_1"));
    // An entry left here would go out at each start, though the score has long arrived.
    EXPECT_EQ((SavedDictionary<std::string, int>("account_scores").Value().Count()), 0) << "it is sent again and again";
}

TEST_F(TwoComputers, KnowHowFarAHeroCameInEndlessPlay) {
    SignIn(desk);
    // The desk reports level 40 for the hero, and the laptop must know of it before its own run
    // ends.
    GameRoot::CloudCall(40);
    at->Run(0.1s);

    SignIn(laptop);
    Service<Scene>().Load("scenes/run.json");
    at->Run(0.1s);
    LevelController& run = LevelController::get_Instance();
    // The run is put straight to level 12 with no revive left, so this death ends it. 12 beats
    // anything on the laptop but not the 40 from the desk.
    run.mode = GameMode::Endless, run.level = run.lastFinishedLevel = 12, run.roomFinished = true;
    GameRoot::get_Instance().revivesLeft = 0;
    Hero().Die();
    Hero().AfterDeath();
    at->Run(0.4s);
    EXPECT_FALSE(OnDemand<RunEnd>().last.Value().isRecord);
    EXPECT_EQ(GameDataManager::GetBestKind(), std::pair(Hero().heroKind, 40));
}

TEST_F(TwoComputers, WaitForTheirAnswersInTurn) {
    SignIn(desk);
    std::string answers;
    // All three are asked for in the same frame, so the later ones have to wait until the one
    // before has its answer.
    CloudSaveManager::UploadSave([&](Upload result) { answers += result == Upload::Done ? "up " : "? "; }, false);
    CloudSaveManager::DownloadSave([&](bool success) { answers += success ? "down " : "? "; }, false);
    CloudSaveManager::UploadSave([&](Upload result) { answers += result == Upload::Failed ? "off " : "? "; }, false);
    at->Run(7s);
    EXPECT_EQ(answers, "up down off ");  // nothing of the running game goes out after an import
}

TEST_F(TwoComputers, WaitForNoDiskThatNeverWakes) {
    SignIn(desk);
    // Without this handler the answer of the disk never reaches the game, and only the time limit
    // can end the waiting.
    const auto answer = std::exchange(Brindlekit::PlayerAccount::Instance().onCloudLoaded, {});
    std::string answers;
    CloudSaveManager::UploadSave([&](Upload result) { answers += result == Upload::Failed ? "failed " : "? "; }, false);
    CloudSaveManager::DownloadSave([&](bool success) { answers += success ? "? " : "failed "; }, false);
    at->Run(31s);
    // After 31 seconds only the upload has given up. The time of the download begins when its turn
    // comes, so it needs another 30.
    EXPECT_EQ(answers, "failed ");
    at->Run(30s);
    EXPECT_EQ(answers, "failed failed ");
    Brindlekit::PlayerAccount::Instance().onCloudLoaded = answer;
    // The two failures must not block the queue for the request that follows them.
    EXPECT_EQ(Keep(), Upload::Done);
}

TEST_F(TwoComputers, AskNothingUntilAButtonIsPressed) {
    // SignIn is left out on purpose: this computer has never been told where the folder is.
    SitDownAt(desk);
    SitDownAt(desk);  // from the second start on, it signs in by itself
    EXPECT_FALSE(CloudSaveManager::IsSignedIn());
    std::string answers;
    const auto note = [&](bool success) { answers += success ? "yes " : "no "; };
    // With Remembered only a known place may be used, and there is none, so the answer is no.
    CloudSaveManager::SignIn(false, note, CloudSaveManager::Place::Remembered);
    CloudSaveManager::UploadSave([&](Upload result) { note(result != Upload::NotSignedIn); }, false);
    CloudSaveManager::DownloadSave(note, false);
    at->Run(0.1s);
    EXPECT_EQ(answers, "no no no ");
    // A question to the player would open a side world, and none of the three calls may do that.
    EXPECT_FALSE(SideWorld::IsOpen());
}
