#include "game/data/program/resource_version.h"
#include "engine/base/assets.h"
#include "engine/system/application.h"
#include "engine/system/files.h"
#include "game/data/tables/level_row.h"
#include "game/data/tables/localization.h"
#include "game/progress/heroes/hero_records.h"
#include "game/progress/level_records.h"
#include "game/save/save_store.h"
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
        scrambled += SaveStore::ScrambleTextChar(text[i], i);
    }
    WriteFile(ResourceVersion::get_CacheDir() + path, scrambled);
}

// The built-in data has version 1.0.
TEST(ResourceVersion, LaysNewerFilesOverTheBuiltInOnes) {
    const struct {
        const char* version;
        std::size_t levels;
    } cases[] = {{"1.0", 7}, {"1.1", 2}, {"2.5", 7}, {"", 7}};
    for (const auto& each : cases) {
        TestWorld world;
        WriteFile(ResourceVersion::get_CacheDir() + "version.txt", std::string("version\nversion=") + each.version);
        Download("tables/levels.json", R"({"1": {}, "2": {"stageCount": 20}})");
        Download("tables/milestones.json", "[1, 2]");
        world.Restart();
        EXPECT_EQ(DataTable<LevelRow>::get_Rows().Count(), each.levels) << each.version;
        EXPECT_EQ(DataTable<MilestoneRow>::get_Rows().Count(), 42u);
        EXPECT_EQ(world.Log(), each.levels == 2 ? "replacement: tables/milestones.json: expected a map\n" : "");
    }
}

TEST(ResourceVersion, KeepsItsOwnTablesWhereNewerOnesLackSomething) {
    TestWorld world;
    WriteFile(ResourceVersion::get_CacheDir() + "version.txt", "version\nversion=1.1");
    for (const std::filesystem::path& table : std::filesystem::directory_iterator("assets/tables"))
        Download("tables/" + table.filename().string(), "{}");
    Download("tables/heroes.json", R"({"1": {"hp": 7}, "2x": {"hp": 7}, "3": {}, "4": {}, "5": {}})");
    world.Restart();
    EXPECT_EQ(DataTable<LevelRow>::get_Rows().Count(), 7u);
    EXPECT_GT(DataTable<HeroRow>::Get(1)->hp, 7);
    const std::string log = world.Log();
    EXPECT_NE(log.find("replacement: tables/levels.json: it is empty\n"), log.npos);
    EXPECT_NE(log.find("there is no HeroRow 2\ntables/heroes.json: the game's own table counts\n"), log.npos);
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

TEST(RegionVariants, GiveACountryItsOwnFiles) {
    TestWorld world;  // in the US
    WriteFile(ResourceVersion::get_CacheDir() + "version.txt", "version\nversion=1.1");
    WriteFile(ResourceVersion::get_CacheDir() + "regions.txt", "europe\ncountries=DE, FR\namerica\ncountries=CA, US");
    Download("tables/america/levels.json", R"({"1": {}})");
    Download("tables/levels.json", R"({"1": {}, "2": {}})");
    world.Restart();
    EXPECT_EQ(DataTable<LevelRow>::get_Rows().Count(), 1u);
}
