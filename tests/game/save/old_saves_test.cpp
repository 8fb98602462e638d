#include "engine/system/files.h"
#include "game/combat/hero/player_controller.h"
#include "game/framework/trusted_clock.h"
#include "game/level/run_record.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/run/level_controller.h"
#include "game/screens/home/main_menu.h"
#include "tests/game/save/busy_player.h"

#include <sys/inotify.h>
#include <unistd.h>

#include <climits>
#include <filesystem>
#include <ranges>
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
    return text + Heroes() + Gear() + SavedRun();
}

namespace {
// Who looks at the files of a save from now on, or replaces them? The system tells.
class Readers {
public:
    Readers() {
        for (const fs::path& file : fs::directory_iterator(Application::PersistentPath() + "/save")) {
            const std::string key = SaveStore::KeyForFileName(file.filename());
            if (!key.starts_with('.'))
                keys[inotify_add_watch(news, file.c_str(), IN_OPEN | IN_MOVE_SELF | IN_ONESHOT)] = key;
        }
    }
    ~Readers() { close(news); }
    // Keys that nobody has read or written. Those that differ only in numbers, such as EquipItem_12, are of one family.
    std::string FindForgotten() const {
        std::set<std::string> forgotten, known;
        for (const auto& [watch, key] : keys) forgotten.insert(FamilyOf(key));
        for (const std::string& key : SaveStore::GetKeys())
            if (std::ranges::count(keys | std::views::values, key) == 0) known.insert(FamilyOf(key));
        inotify_event event;  // those of single files have no name
        while (read(news, &event, sizeof event) == sizeof event) known.insert(FamilyOf(keys.at(event.wd)));
        for (const std::string& family : known) forgotten.erase(family);
        return fmt::format("{}", fmt::join(forgotten, ", "));
    }

private:
    static std::string FamilyOf(const std::string& key) { return std::regex_replace(key, std::regex("[0-9]+"), "1"); }

    const int news = inotify_init1(IN_NONBLOCK | IN_CLOEXEC);
    std::map<int, std::string> keys;  // by watch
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
    ASSERT_TRUE(SaveStore::ImportAll(archive, false))
        << "Players' saves can't be opened any more. Has the scrambling of names, the checksum or the archive changed?";
    ASSERT_TRUE(SaveStore::ReadFrom(archive, "settings").value_or("").starts_with(R"({"musicOn":)"))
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
        ASSERT_TRUE(SaveStore::ImportAll(archive, true));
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
    WriteFile(file("save"), SaveStore::ExportAll().value());
    StartTheGame(world, 30);
    WriteFile(file("txt"), Possessions());
}
