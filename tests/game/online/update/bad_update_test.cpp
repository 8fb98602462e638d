#include "app/simple_player.h"
#include "game/combat/hero/player_controller.h"
#include "game/data/program/resource_version.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/run_start.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/save/save_archive.h"
#include "game/save/scramble.h"
#include "game/screens/home/home_screen.h"
#include "game/ui/panel_manager.h"
#include "tests/game/online/update/new_data.h"

namespace fs = std::filesystem;

namespace {
using Table = nlohmann::ordered_json;
using Damage = std::function<std::string(Table)>;

// A row that has nothing of what the game looks for.
Table Misspelt(const Table& row) { return row.is_string() ? Table("nothing") : Table{{"nothing", 1}}; }

// As a newer program may have other names or numbers; null: the same ones.
Table Changed(Table value, const Table& name, const Table& number) {
    if (value.is_structured())
        for (Table& each : value) each = Changed(each, name, number);
    else if (value.is_string() && !name.is_null()) value = name;
    else if (value.is_number() && !number.is_null()) value = number;
    return value;
}

Table WithLists(Table value, const Table& list) {
    if (value.is_array()) return list;
    if (value.is_object())
        for (Table& each : value) each = WithLists(each, list);
    return value;
}

// Every table and text of a package, each with the same damage.
void Install(const Damage& damage) {
    const std::string folder = ResourceVersion::get_CacheDir();
    WriteFile(folder + "version.txt", "version\nversion=1.1");
    for (const std::string each : {"tables", "texts"})
        for (const fs::path& file : fs::directory_iterator("assets/" + each)) {
            if (file.extension() != ".json") continue;
            const Table table = Table::parse(*ReadFile(file));
            if (table.empty()) continue;
            std::string text = damage(table);
            for (std::size_t i = 0; i < text.size(); ++i) text[i] = ScrambleTextChar(text[i], i);
            WriteFile(folder + each + '/' + file.filename().string(), text);
        }
}

void PlayARun(TestWorld& world) {
    GameDataManager::AddRegenResource(99, true);  // it may have become dear
    EXPECT_EQ(BuyRun({}), RunAnswer::Started);
    GameRoot::get_Instance().SwitchStage(1);
    SimplePlayer player(world);
    player.Play(5s);
    const Ref<PlayerController>& hero = GameRoot::get_Instance().hero;
    ASSERT_TRUE(hero);
    EXPECT_TRUE(GameRoot::get_Instance().levelObject) << "there is no room";
    GameRoot::get_Instance().revivesLeft = 0;
    hero->Die();
    hero->AfterDeath();
    for (int i = 0; hero && i < 100; ++i) player.Play(100ms);
}

// Every page of home, and whatever its buttons open.
void LookAround(TestWorld& world) {
    auto& home = world.The<HomeScreen>();
    for (int page = 0; page < std::ssize(home.tabs); ++page) {
        home.SelectPage(page);
        world.Run(0.1s);
    }
    for (const Ref<Button>& each : world.Root().GetAllInChildren<Button>(false)) {
        if (!each || !each->gameObject.IsActive() || each->onClick.Calls("StartRun")) continue;
        world.Click(*each);
        world.Run(0.1s);
        PanelManager::PopAll();
    }
    world.Run(0.1s);
}

// The log says all that is wrong in the data, but only labels and pictures may lack something.
std::string FindBrokenPages(const std::string& log) {
    std::set<std::string> broken;
    std::istringstream lines(log);
    const auto has = [](const std::string& line, const char* text) { return line.find(text) != line.npos; };
    for (std::string line; std::getline(lines, line);)
        if (has(line, "): Refresh: ") || (has(line, "): ShowFacts: ") && !has(line, "(Shows)"))) broken.insert(line);
    return fmt::format("{}", fmt::join(broken, "\n"));
}

void Start(OnlineWorld& world) {
    world.Restart();
    world.Plug();
    NewData::Connect(world);
    world.Run(3s);
    EXPECT_EQ(Service<Scene>().current, "scenes/home.json");
}

// The program starts, he looks at all of home, begins a run and ends it, and the next update comes.
void TryAll(const std::string& save) {
    const std::pair<const char*, Damage> damages[] = {
        {"empty", [](const Table&) { return "{}"; }},
        {"cut off", [](const Table& table) { return table.dump().substr(0, 40); }},
        {"without the first row",
         [](Table table) {
             table.erase(table.begin());
             return table.dump();
         }},
        {"the first row misspelt",
         [](Table table) {
             table.front() = Misspelt(table.front());
             return table.dump();
         }},
        {"all rows misspelt",
         [](Table table) {
             for (Table& row : table) row = Misspelt(row);
             return table.dump();
         }},
        {"names of a newer program", [](const Table& table) { return Changed(table, "newer", nullptr).dump(); }},
        {"no names", [](const Table& table) { return Changed(table, "", nullptr).dump(); }},
        {"empty lists", [](const Table& table) { return WithLists(table, Table::array()).dump(); }},
        {"lists of something else", [](const Table& table) { return WithLists(table, {"nothing"}).dump(); }},
        {"numbers of a newer program", [](const Table& table) { return Changed(table, nullptr, 99).dump(); }},
    };
    for (const auto& [what, damage] : damages) {
        SCOPED_TRACE(what);
        OnlineWorld world("scenes/launch.json");
        if (save.empty()) SaveStore::Save("first_run_begun", true);
        else ASSERT_TRUE(SaveArchive::ImportAll(save, true));
        Install(damage);
        Start(world);
        EXPECT_EQ(ResourceVersion::get_Current().text, "1.1");
        LookAround(world);
        PlayARun(world);
        EXPECT_EQ(Service<Scene>().current, "scenes/home.json");
        NewData::Publish(world, "1.2", 777);
        Start(world);
        EXPECT_EQ(ResourceVersion::get_Current().text, "1.2");
        EXPECT_EQ(FindBrokenPages(world.Log()), "");
    }
}
}

TEST(BadUpdate, EndsNobodysGame) { TryAll(""); }
TEST(BadUpdate, EndsNoGameOfAWeek) { TryAll(ReadFile("tests/saves/2.save").value()); }
