#include "app/start_up.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "engine/picture/board_pictures.h"
#include "engine/picture/flat_picture.h"
#include "engine/picture/picture_cache.h"
#include "engine/picture/room_light.h"
#include "engine/picture/room_model.h"
#include "engine/scene/prefab.h"
#include "engine/system/window.h"
#include "game/combat/monsters/monster_row.h"
#include "game/combat/units/names.h"
#include "game/data/tables/level_row.h"
#include "game/progress/heroes/hero_records.h"
#include "game/run/board_builder.h"
#include "game/run/run_rows.h"

#include <fmt/format.h>

#include <deque>
#include <filesystem>
#include <regex>

// The build runs it: takes the photographs that players would otherwise wait for, unless they are there already.
//     make_pictures [first]
// `first` is what a new player needs: home and the first chapter. The game begins when these are there.

namespace fs = std::filesystem;
using namespace Workshop;

static std::vector<std::string> AssetsIn(const std::string& folder, const char* extension) {
    const fs::path top = Service<Assets>().Path("");
    std::vector<std::string> all;
    for (const fs::path& file : fs::recursive_directory_iterator(top / folder))
        if (file.extension() == extension) all.push_back(fs::relative(file, top));
    return all;
}

// What a pattern finds in texts.
static std::set<std::string> Search(const std::vector<std::string>& files, const char* pattern) {
    const std::regex regex(pattern);
    std::set<std::string> all;
    for (const std::string& file : files) {
        const std::string text = Service<Assets>().LoadText(file);
        for (std::sregex_iterator each(text.begin(), text.end(), regex), end; each != end; ++each)
            all.insert((*each)[1]);
    }
    return all;
}

using Sittings = std::map<std::pair<std::string, std::string>, std::set<int>>;  // the headings of a recipe and pose

// Whoever fights turns to all sides, and what lies beside a room is turned to any. The others show their front or roll
// past, and panels say what they want to see: "figures/pieces/smith:throw@26".
static Sittings FindSittings() {
    std::vector<std::string> files{"tables/heroes.json", "tables/level_data.json"};
    for (const char* folder : {"prefabs/heroes", "prefabs/monsters"})
        for (const std::string& file : AssetsIn(folder, ".json")) files.push_back(file);
    const std::set<std::string> turning = Search(files, "\"(?:recipe|figure)\": \"([a-z_]+)\"");
    std::set<int> everyWay;
    for (int heading = 0; heading < headings; ++heading) everyWay.insert(heading);

    Sittings all;
    for (const std::string& file : AssetsIn("figures", ".txt")) {
        const std::string recipe = fs::path(file.substr(figureFolder.size())).replace_extension();
        std::set<std::string> poses = Recipes::PosesOf(recipe);
        poses.insert("");
        for (const std::string& pose : poses)
            all[{recipe, pose}] = turning.count(recipe) ? everyWay : std::set{0, headings / 4};
    }
    for (const std::string& each : Search(AssetsIn("", ".json"), "\"figures/([a-z0-9_/:]+@[0-9]+)\"")) {
        const FigureName name = SplitFigure(each);
        all[{name.recipe, name.pose}].insert(name.heading);
    }
    return all;
}

// The recipes of heroes who have to be bought, and of monsters who wait in later chapters.
static std::set<std::string> FindLatecomers() {
    DataTable<HeroRow>::Load("heroes");
    DataTable<MonsterRow>::Load("monsters");
    std::map<int, int> chapters;  // the first one of each model
    for (const auto& [id, room] : DataTable<RoomConfig>::get_Rows())
        for (const std::vector<int>& group : room.bossGroups)
            for (const int monster : group)
                if (const MonsterRow* row = DataTable<MonsterRow>::Get(monster)) {
                    int& first = chapters.try_emplace(row->modelId, room.chapter).first->second;
                    first = std::min(first, room.chapter);
                }
    std::vector<std::string> prefabs;
    for (const auto& [model, chapter] : chapters)
        if (chapter > 1) prefabs.push_back(fmt::format(Prefabs::monster, model));
    std::set<std::string> all = Search(prefabs, "\"recipe\": \"([a-z_]+)\"");
    for (const auto& [id, hero] : DataTable<HeroRow>::get_Rows())
        if (!hero.price.empty()) all.insert(hero.figure);
    return all;
}

static void TakeFigures(const std::set<std::string>& without) {
    const Recipes recipes;
    std::optional<Studio> studio;
    struct Sitting {
        Subject subject;
        std::map<int, std::future<Negative>> negatives;
    };
    std::deque<Sitting> sittings;  // exposed on all cores, while the first one is developed
    const auto develop = [&] {
        auto& [subject, negatives] = sittings.front();
        if (!negatives.empty() && !studio) studio.emplace();
        for (auto& [heading, negative] : negatives) subject.Develop(*studio, heading, negative.get());
        sittings.pop_front();
    };
    for (const auto& [name, ways] : FindSittings()) {
        if (without.contains(name.first)) continue;
        auto& [subject, negatives] = sittings.emplace_back(Subject(recipes, name.first, name.second));
        for (const int heading : ways)
            if (!subject.IsKnown(heading)) negatives[heading] = subject.Expose(heading);
        if (sittings.size() > 3) develop();
    }
    while (!sittings.empty()) develop();
}

static void DrawFlats() {
    for (const std::string& file : AssetsIn("pictures", ".json"))
        DrawFlat(fs::relative(fs::path(file).replace_extension(), "pictures"));
}

static void TakeBoards() {
    BoardPictures boards;
    for (const float sharpness : {1.0f, 2.0f}) {
        boards.BeginFrame(sharpness, true);
        for (const std::string& file : AssetsIn("prefabs/boards", ".json"))
            boards.Find(std::string(boardFolder) + fs::path(file).stem().string());
    }
}

// Rooms with which runs begin; any other one is photographed while the player is in the room before it. Their photographs
// depend on the window, but the light takes longest.
static void LightFirstRooms() {
    const Recipes recipes;
    for (const auto& [id, room] : DataTable<RoomConfig>::get_Rows()) {
        if (room.kind != RoomKind::Start) continue;
        GameObject object("");
        object.SetActive(false);
        ApplyPrefab(object, "prefabs/rooms/" + room.map + ".json");
        const RoomLook& look = object.Get<BoardBuilder>()->Adapt(room, room.chapter);
        RoomTheme theme;
        Service<Assets>().LoadInto(theme, "rooms/" + look.theme + ".json");
        const RoomModel model(look, theme, recipes);
        RoomLight light(model.solid, {model.Corner(), {model.halfWidth, model.far}});
        while (light.Add(8)) {
        }
    }
}

int main(int count, char**) {
    bool mistakes = false;
    logListener = [&](const std::string&) { mistakes = true; };
    Services services;
    services.Add<Assets>("assets", AllTypes());
    PictureCache& cache = OnDemand<PictureCache>();
    cache.folder = cache.built;
    const Window window({.visible = false, .size = {1, 1}});
    DataTable<RoomConfig>::Load("rooms");
    DataTable<LevelRow>::Load("levels");
    TakeFigures(FindLatecomers());
    DrawFlats();
    TakeBoards();
    LightFirstRooms();
    if (count == 1) TakeFigures({});
    return mistakes;
}
