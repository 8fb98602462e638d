#include "engine/system/files.h"
#include "game/combat/monsters/monster_row.h"
#include "game/combat/units/skill_timeline.h"
#include "game/data/program/resource_version.h"
#include "game/data/tables/localization.h"
#include "game/online/update/update_state.h"
#include "game/online/update/zip_utility.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/services/analytics.h"
#include "tests/game/online/online_world.h"
#include "tests/game/online/update/new_data.h"

#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

namespace fs = std::filesystem;

namespace {
class ResourceUpdateTest : public testing::Test {
protected:
    ResourceUpdateTest() { Connect(); }

    void Connect() {
        world.Plug();
        NewData::Connect(world);
        Service<Analytics>().onEvent.Add({}, [this](const std::string& name, const std::string& value) {
            if (name == "data_update") told += value + ' ';
        });
    }
    int Check() {
        int result = -1;
        ResourceVersion::CheckForUpdate([&](int code) { result = code; }, [](float) {});
        for (int frames = 0; frames < 50 && result < 0; ++frames) world.Run(0.02s);
        return result;
    }
    std::string State() {
        return fmt::format("{}: {}", ResourceVersion::get_Current().text, DataTable<MonsterRow>::Get(1)->hp);
    }

    void Repack(const std::string& version, const std::string& password) {
        WriteFile(update + "version.txt", "version\nversion=" + version);
        ZipUtility::Zip({update + "version.txt"}, package, password);
    }
    void Damage() {
        std::string bytes = *ReadFile(package);
        bytes[bytes.size() / 2] ^= 1;
        WriteFile(package, bytes);
    }
    // Notes how an update goes on that takes small steps.
    std::shared_ptr<UpdateState> Follow() {
        const auto state = std::make_shared<UpdateState>();
        state->changed.Add({}, [this, state = state.get()] {
            if (state->status == UpdateState::Progressing) steps.push_back(state->progress);
            else answers += fmt::format("{} ", state->status);
        });
        return state;
    }

    OnlineWorld world;
    const std::string update = world.server.folder + "/update/", package = update + "1.2.zip";
    std::string told, answers;
    std::vector<float> steps;
};
}

TEST_F(ResourceUpdateTest, BringsAChangedMonsterForGood) {
    const std::string before = State();
    const std::vector<std::string> changed = NewData::Publish(world, "1.1", 777);
    EXPECT_EQ(changed, std::vector<std::string>{"tables/monsters.json"});
    EXPECT_EQ(Check(), ResourceVersion::Updated);
    EXPECT_EQ(told, "updated-1.0-1.1 ");
    world.Restart();  // without a network
    EXPECT_EQ(State(), "1.1: 777");
    Connect();
    EXPECT_EQ(Check(), ResourceVersion::IsNewest);
    EXPECT_EQ(fs::directory_iterator(ResourceVersion::get_DownloadDir())->path() / "", ResourceVersion::get_CacheDir());
    EXPECT_NE(before, State());
}

TEST_F(ResourceUpdateTest, BringsNewSkillsForMonsters) {
    const std::string designer = Application::PersistentPath() + "/designer";
    WriteFile(designer + "/timelines/monsters.txt",
              "# Newer\nskill 11 0 5\n0, FaceHero()\nend\nskill 9001 0 1\n0, EndAction()\nend\n"
              "skill 321 0 5\n0, Hide()\n1, ShowAgain()\nend\n");
    ::Publish(world.server.folder, designer, "1.1", NewData::password);
    EXPECT_EQ(Check(), ResourceVersion::Updated);
    world.Restart();
    EXPECT_EQ(SkillTimelineLibrary::Find(11)->maxRange, 5) << "instead of the game's own";
    EXPECT_EQ(SkillTimelineLibrary::Find(9001)->moments.size(), 1u);
    EXPECT_TRUE(SkillTimelineLibrary::Find(21)) << "what is missing stays";
    EXPECT_EQ(world.Log(), "timelines/monsters.txt:10: there is no action ShowAgain\n");
    EXPECT_EQ(SkillTimelineLibrary::Find(321)->maxRange, 60) << "half a skill could hide it for ever";
}

TEST_F(ResourceUpdateTest, TheSampleFitsTheGame) {
    ::Publish(world.server.folder, "tools/local_server/new_data", "1.1", NewData::password);
    EXPECT_EQ(Check(), ResourceVersion::Updated);
    world.Restart();
    EXPECT_NE(Localization::Get("launch_tip_25"), "");
}

TEST_F(ResourceUpdateTest, WhatWouldHurtPlayersIsNotPublished) {
    const auto refusal = [&](const char* version, const std::string& file, const auto& change) -> std::string {
        try {
            NewData::PublishChange(world, version, file, change);
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    };
    const auto nothing = [](auto&) {};
    for (const char* version : {"1.10001", "1.999999999", "2.1", "1", "1.2/.."})
        EXPECT_EQ(refusal(version, "tables/heroes.json", nothing),
                  fmt::format("{} can't follow 1.0, the version of our own data", version));
    EXPECT_EQ(refusal("1.1", "tables/heroes.json", [](auto& heroes) { heroes.erase("2"), heroes.erase("4"); }),
              "tables/heroes.json lacks 2, 4");
    EXPECT_EQ(refusal("1.1", "tables/app_settings.json", [](auto& all) { all["lumbrook"]["updateUrl"] = "x"; }),
              "tables/app_settings.json comes with the program only");
    const std::string designer = Application::PersistentPath() + "/designer";
    for (const std::string file : {"texts/manifest.txt", "texts/party.json", "tables/europe/parties.json"}) {
        fs::remove_all(designer);
        WriteFile(designer + '/' + file, "{}");
        EXPECT_THROW(::Publish(world.server.folder, designer, "1.1", NewData::password), std::runtime_error) << file;
    }
    EXPECT_FALSE(fs::exists(update + "versions.txt"));
}

// Whatever comes instead of new data: what the player has got so far holds.
TEST_F(ResourceUpdateTest, KeepsTheOldDataWhenAnythingIsWrong) {
    NewData::Publish(world, "1.1", 777);
    ASSERT_EQ(Check(), ResourceVersion::Updated);
    using Version = ResourceVersion;
    const struct {
        const char* what;
        std::function<void()> happens;
        int code;
        const char* log = "";
    } cases[] = {
        {"no network", [] { Service<Application>().online = false; }, Version::NoNetwork},
        {"no server", [&] { world.isOnline = false; }, Version::NothingListed},
        {"no list", [&] { fs::remove(update + "versions.txt"); }, Version::NothingListed},
        {"lists of others",
         [&] { WriteFile(update + "versions.txt", "data2:2.7\ndata1\ndata1:1.2/..\ndata1:2.2\ndata1:1.10001"); },
         Version::NothingListed},
        {"the lowest counts", [&] { WriteFile(update + "versions.txt", "data1:1.2\r\ndata1:1.0\r\n"); },
         Version::IsOlder},
        {"no package", [&] { fs::remove(package); }, Version::DownloadFailed},
        {"an empty one", [&] { WriteFile(package, ""); }, Version::DownloadFailed},
        {"cut off", [&] { fs::resize_file(package, 2000); }, Version::UnpackingFailed,
         "unpacking: "},  // libzip's words differ from version to version
        {"damaged", [&] { Damage(); }, Version::UnpackingFailed, "unpacking: CRC error\n"},
        {"another password", [&] { Repack("1.2", "other"); }, Version::UnpackingFailed,
         "unpacking: Wrong password provided\n"},
        {"another version", [&] { Repack("1.3", NewData::password); }, Version::UnpackingFailed,
         "new data: this is version 1.3, not 1.2\n"},
        {"who doesn't wait", [] { ResourceVersion::Cancel(); }, Version::Cancelled},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        NewData::Publish(world, "1.2", 888);
        each.happens();
        told.clear();
        EXPECT_EQ(Check(), each.code);
        EXPECT_EQ(told, fmt::format("failed-{}-1.1-1 ", each.code));
        const std::string log = world.Log();
        EXPECT_EQ(log.empty(), std::string_view(each.log).empty());
        EXPECT_TRUE(log.starts_with(each.log)) << log;
        world.Restart();
        EXPECT_EQ(State(), "1.1: 777");
        world.isOnline = true;
        Connect();
    }
}

// Their version becomes the name of a file.
TEST_F(ResourceUpdateTest, KeepsOnlyPackagesThatAreVersions) {
    WriteFile(update + "1.7.zip", "a package");
    for (const std::string version : {"1.7", "../1.7", "1.7/x", "", "2.1"}) {
        int status = -1;
        const auto hear = [&](int code) { status = code; };
        ResourceVersion::Download(version, OnlineWorld::address + std::string("/update/1.7.zip"), hear, {});
        world.Run(0.1s);
        EXPECT_EQ(status, version == "1.7" ? ResourceVersion::Kept : ResourceVersion::NotKept) << version;
    }
    EXPECT_EQ(ResourceVersion::GetPackageVersion(), "1.7");
}

TEST_F(ResourceUpdateTest, WithoutAnAddressNothingIsAskedOrTold) {
    const_cast<AppSettingsRow&>(App::GetSdkSettings()).updateUrl = "";
    EXPECT_EQ(Check(), ResourceVersion::NothingListed);
    EXPECT_EQ(told + std::to_string(world.server.heard.size()), "0");
}

// A game that is killed at any moment has the whole old or the whole new set when it starts again.
TEST_F(ResourceUpdateTest, SurvivesAKill) {
    constexpr int last = 16;
    std::set<std::string> found;
    for (int version = 1; version <= last; ++version) {
        NewData::Publish(world, fmt::format("1.{}", version), 1000 + version);
        const std::string before = State(), after = fmt::format("1.{}: {}", version, 1000 + version);
        const pid_t game = fork();
        ASSERT_GE(game, 0);
        if (game == 0) {
            SaveStore::SetSavingEnabled(false);  // the other process has the same save
            Check();
            _exit(0);
        }
        usleep(static_cast<useconds_t>(version * 1500));
        if (version < last) kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        world.Restart();
        Connect();
        EXPECT_TRUE(State() == before || State() == after) << State();
        found.insert(State() == after ? "new" : "old");
        EXPECT_EQ(world.Log(), "");
    }
    EXPECT_EQ(found.size(), 2u);
}

TEST_F(ResourceUpdateTest, TakesSmallStepsWhileTheGameRuns) {
    NewData::Publish(world, "1.1", 777);
    ASSERT_EQ(Check(), ResourceVersion::Updated);
    NewData::Publish(world, "1.2", 888);
    NewData::PublishText(world, "1.3", "tips", "launch_tip_15", "Dance.");
    WriteFile(update + "versions.txt", "data1:1.3\ndata1:1.0\ndata1:1.2\ndata1:1.1\n");
    world.Restart();
    Connect();
    std::string files;
    Service<ResourceVersion>().onNewFile.Add({}, [&](const std::string& each) { files += each + ' '; });
    const auto state = Follow();
    state->paused = true;
    ResourceVersion::StartUpdate(state);
    world.Run(1s);
    EXPECT_EQ(answers, "-3 -2 ");
    EXPECT_TRUE(steps.empty());
    state->paused = false;
    world.Run(0.4s);
    EXPECT_EQ(Localization::Get("launch_tip_15"), "Dance.");
    world.Run(0.3s);
    EXPECT_EQ(answers, "-3 -2 0 ");
    EXPECT_EQ(files, "tables/monsters.json texts/tips.json version.txt ");
    EXPECT_TRUE(std::ranges::is_sorted(steps));
    EXPECT_EQ(steps.back(), 1);
    EXPECT_EQ(state->partCount, 2);
    EXPECT_EQ(State(), "1.3: 777") << "tables change with the next start";
    world.Restart();
    EXPECT_EQ(State(), "1.3: 888");
    EXPECT_EQ(Localization::Get("launch_tip_15"), "Dance.");
}

TEST_F(ResourceUpdateTest, CountsOnceAllItsStepsAreThere) {
    const std::string before = State();
    NewData::Publish(world, "1.1", 777);
    WriteFile(update + "versions.txt", "data1:1.1\ndata1:1.2\n");
    const auto state = Follow();
    ResourceVersion::StartUpdate(state);
    world.Run(1s);
    EXPECT_EQ(answers, "-3 -2 6 ");
    EXPECT_EQ(state->currentPart, 1);
    world.Restart();
    EXPECT_EQ(State(), before);
}

TEST_F(ResourceUpdateTest, NewAwardsCountAtOnce) {
    NewData::PublishChange(world, "1.1", "tables/awards.json", [](auto& awards) { awards["boss_1"]["threshold"] = 3; });
    ResourceVersion::StartUpdate(std::make_shared<UpdateState>([] {}));
    world.Run(1s);
    EXPECT_EQ(DataTable<AwardRow>::Get("boss_1")->threshold, 3);
}

TEST_F(ResourceUpdateTest, ANewRegionHasItsOwnTextsAtOnce) {
    const std::string folder = Application::PersistentPath() + "/designer/";
    WriteFile(folder + "regions.txt", "america\ncountries=CA,US");
    WriteFile(folder + "texts/america/tips.json", R"({"launch_tip_15": {"English": "Howdy."}})");
    ::Publish(world.server.folder, folder, "1.1", NewData::password);
    ResourceVersion::StartUpdate(std::make_shared<UpdateState>([] {}));
    world.Run(1s);
    EXPECT_EQ(Localization::Get("launch_tip_15"), "Howdy.");
}
