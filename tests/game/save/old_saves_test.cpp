#include "engine/system/files.h"
#include "game/combat/hero/player_controller.h"
#include "game/framework/trusted_clock.h"
#include "game/level/run_record.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/run/level_controller.h"
#include "game/save/packed_files.h"
#include "game/save/save_archive.h"
#include "game/save/scramble.h"
#include "game/screens/home/main_menu.h"
#include "tests/game/save/busy_player.h"

#include <climits>
#include <filesystem>
#include <regex>

// In tests/saves lie saves as players have them, and beside each a text that tells what is in it. Today's game must read
// all of them, so none ever changes or goes. When the game saves something new, teach it to BusyPlayer, and he leaves
// another one:
//     game_tests --gtest_also_run_disabled_tests --gtest_filter=*AddAnother

namespace fs = std::filesystem;

static std::string Heroes() {
    std::string text;
    GameDataManager& player = GameDataManager::get_Instance();
    for (const int hero : GameDataManager::GetUnlockedRecordIds())
        text +=
            fmt::format("hero {}: level {}, trained {}, endless room {}\n", hero, player.idLevels.Value()[hero].level,
                        HeroUpgradeStore::GetLevel(hero), player.bestValues.Value()[hero]);
    return text;
}

static std::string Gear() {
    std::string text;
    for (const Ref<EquipItem>& each : EquipData::ListItems({})) {
        text += fmt::format("gear {}: level {}, {} stars, {} rerolls{}", each->data->id, each->level, each->stars,
                            each->rerollCount, each->equipped ? ", worn" : "");
        for (const EquipAffix& affix : each->affixes)
            text += fmt::format(", affix {} {}", affix.rowId, affix.value != 0 ? affix.value : affix.ratio);
        text += '\n';
    }
    return text;
}

static std::string SavedRun() {
    const auto run = RunRecord::Saved();
    if (!run) return "no run\n";
    return fmt::format("run: hero {}, chapter {}, room {}, health {}, {} coins, abilities {}, skills {}\n",
                       run->heroKind, run->state.chapterId, run->state.level, run->hp, run->gains.runCoins,
                       fmt::join(run->abilities, " "), run->skills.map.Count());
}

// How many are in each of these states? They are saved as numbers, which no game may give another meaning.
template <class Record>
static std::string CountStates(const char* what, std::initializer_list<std::pair<const char*, int>> states) {
    std::string text = what;
    for (const auto& [name, state] : states)
        text += fmt::format(" {} {}",
                            std::ranges::count_if(TableRegistry<Record>::get_Records(),
                                                  [=](const auto& each) { return each.second->state == state; }),
                            name);
    return text + '\n';
}

static std::string States() {
    const auto chapters = {std::pair("new", int(LevelRecord::Unlocked)),
                           {"seen", LevelRecord::Seen},
                           {"completed", LevelRecord::Completed},
                           {"not available", LevelRecord::NotAvailable}};
    const auto milestones = {std::pair("reached", int(MilestoneRecord::Reached)),
                             {"claimed", MilestoneRecord::Claimed}};
    return CountStates<LevelRecord>("chapters:", chapters) + CountStates<Mode2LevelRecord>("hard ones:", chapters) +
           CountStates<MilestoneRecord>("milestones:", milestones) +
           CountStates<Mode2MilestoneRecord>("hard ones:", milestones) +
           CountStates<LevelRewardRecord>(
               "levels:", {{"reached", LevelRewardRecord::Reached}, {"claimed", LevelRewardRecord::Claimed}}) +
           CountStates<HeroRecord>("heroes:", {{"new", HeroRecord::New}, {"seen", HeroRecord::Seen}}) +
           CountStates<TimedSlotRecord>("gatherers:", {{"idle", TimedSlotRecord::Idle},
                                                       {"on their way", TimedSlotRecord::Running},
                                                       {"back", TimedSlotRecord::Ready}});
}

static std::string Possessions() {
    GameDataManager& player = GameDataManager::get_Instance();
    std::string text = fmt::format("{} coins, {} gems\n", GameDataManager::GetCoins(), GameDataManager::GetGems());
    for (const int each : GameDataManager::GetOwnedItems())
        text += fmt::format("item {}: {}\n", each, GameDataManager::GetItemCount(each));
    text += fmt::format("level {}, {} upgrades\n", player.playerLevel.Value().level, player.chapterData.Value().count);
    for (const GameMode mode : chapterModes) {
        const BestProgressRecord& best = ConfigTableLoader::GetBestProgress(mode);
        text += fmt::format("series {}: chapter {}, room {}\n", static_cast<int>(mode), best.level, best.stage);
    }
    const auto onOff = [](bool on) { return on ? "on" : "off"; };
    text += fmt::format("music {}, sounds {}, haptics {}, review {}asked for\n", onOff(SettingsRecord::Get().musicOn),
                        onOff(SettingsRecord::Get().soundOn), onOff(App::IsHapticsOn()),
                        App::IsReviewAsked() ? "" : "not ");
    text += fmt::format("{} days of the month card\n", ActivityCalendar::RemainingDays());
    return text + States() + Heroes() + Gear() + SavedRun();
}

namespace {
// Which values does anybody ask for from now on?
class Readers {
public:
    Readers() {
        for (const fs::path& file : fs::directory_iterator(Application::PersistentPath() + "/save")) {
            const std::string key = KeyForFileName(file.filename());
            if (!key.starts_with('.')) keys.insert(key);
        }
        SaveStore::readListener = [this](const std::string& key) { known.insert(FamilyOf(key)); };
    }
    ~Readers() { SaveStore::readListener = nullptr; }
    // Keys that nobody has read. Those that differ only in numbers, such as EquipItem_12, are of one family.
    std::string FindForgotten() const {
        std::set<std::string> forgotten;
        for (const std::string& key : keys)
            if (!known.contains(FamilyOf(key))) forgotten.insert(FamilyOf(key));
        return fmt::format("{}", fmt::join(forgotten, ", "));
    }

private:
    static std::string FamilyOf(const std::string& key) { return std::regex_replace(key, std::regex("[0-9]+"), "1"); }

    std::set<std::string> keys, known;
};
}

static void StartTheGame(OnlineWorld& world, int day) {
    Service<Clock>().date = Clock().date + day * 86400;
    world.Restart();
    Service<TrustedClock>().localUtcOffsetMs = 0;
    world.Plug();
    world.Run(0.1s);
}

static void GoOnWithTheRun(TestWorld& world) {
    Service<Scene>().Load("scenes/run.json");
    world.Run(0.1s);
    LevelController& run = LevelController::get_Instance();
    const int room = run.level;
    EXPECT_GT(room, 1) << "The saved run doesn't go on.";
    run.NextRoom();
    world.Run(1s);
    EXPECT_EQ(run.level, room + 1);
}

static void PlayOn(const fs::path& save) {
    const std::string archive = ReadFile(save).value();
    OnlineWorld world({.withLibrary = true});
    ASSERT_TRUE(SaveArchive::ImportAll(archive, false))
        << "Players' saves can't be opened any more. Has the scrambling of names, the checksum or the archive changed?";
    ASSERT_TRUE(SaveArchive::ReadFrom(archive, "settings").value_or("").starts_with(R"({"musicOn":)"))
        << "Players' saves make no sense any more. Has the scrambling of values changed?";
    const Readers readers;
    StartTheGame(world, 30);
    ASSERT_EQ(world.Log(), "")
        << "Some values in players' saves can't be read any more. Has a type changed, or the way "
           "in which game/save/payload.h writes it?";
    EXPECT_EQ(Possessions(), ReadFile(fs::path(save).replace_extension("txt")).value())
        << "Players lose what differs here. Has a key got another name, or a value another form?";
    GoOnWithTheRun(world);
    BusyPlayer(world).PlayForAWeek();
    world.Restart();  // now all that he has saved is in its place
    EXPECT_EQ(readers.FindForgotten(), "")
        << "Players' saves have these keys, but nobody reads them any more. A key that was renamed needs its old name "
           "back, or all players lose what stands there. One that is of no use any more, the game has to delete.";
}

TEST(OldSaves, AreReadByTodaysGame) {
    for (const fs::path& each : fs::directory_iterator("tests/saves")) {
        SCOPED_TRACE(each);
        if (each.extension() == ".save") PlayOn(each);
    }
}

// As exFAT does, for one. Returns how many files have stayed behind.
static int CopyToAStick(const fs::path& folder, const fs::path& stick) {
    fs::remove_all(stick);
    fs::create_directories(stick);
    int left = 0;
    std::set<std::string> taken;
    for (const fs::path& file : fs::directory_iterator(folder)) {
        std::string name = file.filename();
        const bool fits = name.find_first_of("<>?:\"|*\\") == name.npos;
        std::ranges::transform(name, name.begin(), [](unsigned char each) { return std::tolower(each); });
        if (fits && taken.insert(name).second) fs::copy_file(file, stick / file.filename());
        else ++left;
    }
    return left;
}

// A player copies his save by hand, goes on with it elsewhere, and later loses a file.
TEST(OldSaves, ArriveWholeOnAnyDisk) {
    TestWorld world;
    const std::string old = Application::PersistentPath() + "/old", stick = Application::PersistentPath() + "/stick";
    const auto playFrom = [](const std::string& folder, bool withoutMissing = false) {
        GameSettings settings;
        settings.application.dataFolder = folder;
        settings.withoutMissing = withoutMissing;
        const Game game(settings);
        Game::Frame(0.02f);
        return std::pair(GameDataManager::GetCoins(), GameDataManager::GetGems());
    };
    for (const auto& [name, content] : UnpackFiles(ReadFile("tests/saves/1.save").value()))
        WriteFile(old + "/save/" + name, content, DiskWrite::Later);
    EXPECT_GT(CopyToAStick(old + "/save", stick + "/save"), 100) << "names of older games are no problem";
    EXPECT_THROW(playFrom(stick), SaveStore::Incomplete);

    const auto has = playFrom(old);
    EXPECT_GT(has.first, 0);
    EXPECT_EQ(CopyToAStick(old + "/save", stick + "/save"), 0);
    EXPECT_EQ(playFrom(stick), has);

    for (const char* version : {"", ".old"}) fs::remove(stick + "/save/" + FileNameForKey("coins") + version);
    for (int start = 0; start < 2; ++start)
        EXPECT_THROW(playFrom(stick), SaveStore::Incomplete) << "nobody has answered";
    const auto left = playFrom(stick, true);
    EXPECT_LT(left.first, has.first);
    EXPECT_EQ(left.second, has.second);
    EXPECT_EQ(playFrom(stick), left);
}

// A copy that is damaged everywhere: the player can go home and play.
TEST(OldSaves, NoDamageEndsTheGame) {
    const std::string archive = ReadFile("tests/saves/1.save").value();
    const auto damage = [](const std::string& value, int number) {
        if (value.starts_with('{')) return std::regex_replace(value, std::regex("-?[0-9]+"), std::to_string(number));
        return value.size() == 8 ? ToBytes(std::int64_t{number} << 32) : ToBytes(number);
    };
    using Damage = std::function<std::string(const std::string& value)>;
    const std::pair<const char*, Damage> cases[] = {
        {"texts", [](const auto&) { return "\xff and no end"; }},
        {"lists", [](const auto&) { return R"({"items":[77,"x",{}],"keys":[77],"values":[{}]})"; }},
        {"77", [&](const auto& value) { return damage(value, 77); }},
        {"below 0", [&](const auto& value) { return damage(value, -1); }},
        {"as large as it may be", [&](const auto& value) { return damage(value, INT_MAX / 2); }},
        {"as small", [&](const auto& value) { return damage(value, -INT_MAX / 2); }},
        {"the largest", [&](const auto& value) { return damage(value, INT_MAX); }},
    };
    for (const auto& [what, change] : cases) {
        SCOPED_TRACE(what);
        TestWorld world;
        ASSERT_TRUE(SaveArchive::ImportAll(archive, true));
        for (const std::string& key : std::set(SaveStore::GetKeys()))
            if (const auto value = SaveStore::ReadBytes(key)) SaveStore::WriteBytes(key, change(*value));
        world.Restart();
        Service<Scene>().Load("scenes/home.json");
        world.Run(1s);
        EXPECT_TRUE(world.Root().GetInChildren<MainMenu>());
        EXPECT_LE(GameDataManager::GetBestKind().second, 1000) << "a jump there would cost less than nothing";
        Service<Scene>().Load("scenes/run.json");
        world.Run(1s);
        EXPECT_GT(Hero().hp, 0);
        EXPECT_TRUE(LevelController::get_Instance().currentRoom);
        EXPECT_NE(world.Log(), "");
    }
}

TEST(OldSaves, DISABLED_AddAnother) {
    OnlineWorld world({.withLibrary = true});
    SaveStore::Save("device_id", std::string("his first computer"));
    StartTheGame(world, 0);
    BusyPlayer(world).PlayForAWeek();
    int number = 1;
    const auto file = [&](const char* extension) { return fmt::format("tests/saves/{}.{}", number, extension); };
    while (fs::exists(file("save"))) ++number;
    WriteFile(file("save"), SaveArchive::ExportAll().value());
    StartTheGame(world, 30);
    WriteFile(file("txt"), Possessions());
}
