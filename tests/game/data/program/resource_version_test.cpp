#include "game/data/program/resource_version.h"
#include "engine/base/assets.h"
#include "engine/system/application.h"
#include "engine/system/files.h"
#include "game/combat/units/skill_timeline.h"
#include "game/core/object_pool.h"
#include "game/data/program/app.h"
#include "game/data/tables/level_row.h"
#include "game/data/tables/localization.h"
#include "game/progress/heroes/hero_records.h"
#include "game/progress/level_records.h"
#include "game/save/scramble.h"
#include "tests/test_world.h"

#include <filesystem>

TEST(VersionInfo, ComparesNumbers) {
    const auto parse = [](const char* text) {
        VersionInfo version;
        version.Parse(text);
        return version;
    };
    EXPECT_GT(parse("2.10"), parse("2.9"));
    EXPECT_EQ(parse("2.01"), parse("2.1"));
    EXPECT_EQ(parse("1.05.7").minor, 5);
    EXPECT_FALSE(parse("").HasVersion() || parse("x.y").HasVersion());
}

static void Download(const std::string& path, const std::string& text) {
    std::string scrambled;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (i % 7 == 3) scrambled += '\n';
        scrambled += ScrambleTextChar(text[i], i);
    }
    WriteFile(ResourceVersion::get_CacheDir() + path, scrambled);
}

// The built-in data has version 1.0.
TEST(ResourceVersion, LaysNewerRowsOverTheBuiltInOnes) {
    const struct {
        const char* version;
        bool counts;
    } cases[] = {{"1.0", false}, {"1.1", true}, {"1.10000", true}, {"1.10001", false}, {"2.5", false}, {"", false}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.version);
        TestWorld world;
        WriteFile(ResourceVersion::get_CacheDir() + "version.txt", std::string("version\nversion=") + each.version);
        Download("tables/levels.json", R"({"2": {"stageCount": 20}, "9": {}, "5": {"from": 4}})");
        Download("tables/milestones.json", "[1, 2]");
        Download("tables/prefabs.json", R"({"coin": 7, "toast": "prefabs/of_a_newer_program.json"})");
        Download(ResourceVersion::settings,
                 R"({"lumbrook": {"identifier": "x", "updateUrl": "https://elsewhere.test"}})");
        world.Restart();
        std::string levels;
        for (const auto& [id, row] : DataTable<LevelRow>::get_Rows()) levels += std::to_string(id);
        EXPECT_EQ(levels, each.counts ? "12349567" : "1234567");
        EXPECT_EQ(DataTable<LevelRow>::Get(2)->stageCount, each.counts ? 20 : 50);
        EXPECT_EQ(DataTable<MilestoneRow>::get_Rows().Count(), 42u);
        EXPECT_EQ(App::GetSdkSettings().updateUrl, "");
        EXPECT_TRUE(ObjectPool::Spawn("toast"));
        EXPECT_EQ(world.Log(), each.counts ? "newer data: tables/milestones.json: expected a map\n" : "");
    }
}

TEST(ResourceVersion, TakesNewerFilesWhileTheGameRuns) {
    TestWorld world;
    WriteFile(ResourceVersion::get_CacheDir() + "version.txt", "version\nversion=1.1");
    Download("texts/common.json", R"({"common_ok": {"English": "Fine"}})");
    Download("timelines/party.txt", "dance");
    Service<ResourceVersion>().SetUp();
    Service<Localization>().Reload();
    EXPECT_EQ(Localization::Get("common_ok"), "Fine");
    EXPECT_EQ(ResourceVersion::LoadText("timelines/party.txt"), "dance");
    EXPECT_EQ(ResourceVersion::LoadText("texts/manifest.txt"), Service<Assets>().LoadText("texts/manifest.txt"));
}

TEST(ResourceVersion, DoesWithoutWhatCannotBeRead) {
    TestWorld world;
    WriteFile(ResourceVersion::get_CacheDir() + "version.txt", "version\nversion=1.1");
    for (const std::string file : {"tables/player_levels.json", "timelines/monsters.txt", "regions.txt"})
        std::filesystem::create_directories(ResourceVersion::get_CacheDir() + file + "/x");
    world.Restart();
    EXPECT_TRUE(DataTable<PlayerLevelRow>::Get(1));
    EXPECT_TRUE(SkillTimelineLibrary::Find(11));
    EXPECT_NE(world.Log(), "");
}

TEST(RegionVariants, GiveACountryItsOwnFiles) {
    TestWorld world;  // in the US
    WriteFile(ResourceVersion::get_CacheDir() + "version.txt", "version\nversion=1.1");
    WriteFile(ResourceVersion::get_CacheDir() + "regions.txt", "europe\ncountries=DE, FR\namerica\ncountries=CA,US");
    Download("tables/america/levels.json", R"({"1": {"stageCount": 7}})");
    Download("tables/levels.json", R"({"1": {"stageCount": 8}})");
    world.Restart();
    EXPECT_EQ(DataTable<LevelRow>::Get(1)->stageCount, 7);
}
