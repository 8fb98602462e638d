#include "app/simple_player.h"
#include "engine/base/assets.h"
#include "engine/picture/drawing.h"
#include "engine/picture/picture.h"
#include "engine/scene/prefab.h"
#include "engine/system/input.h"
#include "engine/ui/ui.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/skill_timeline.h"
#include "game/level/try_out.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/reward_grant.h"
#include "game/run/board_builder.h"
#include "game/screens/gallery.h"

#include <fmt/format.h>
#include <glm/common.hpp>

#include <iostream>
#include <sstream>

// A script has one step a line, or semicolons between them. Each starts with a verb:
//     run 0.5                      seconds
//     tap 360 300                  canvas units from the lower left; also press and release
//     drag 360 500 0.3             moves the pressed finger there, in 0.3 s
//     key Escape                   also hold and let
//     spawn prefabs/x.json 0 0 5   at the origin if it says no place; what belongs on a canvas gets there
//     scene scenes/home.json       goes there
//     hero 3                       plays instead of the scene's; before any time has passed
//     monster 6                    the same, for the one of scenes/designer.json
//     monster 6 0 12               one of that kind joins the fight at x 0, z 12
//     do 6 ChargeLane(9_4)         whatever timelines and clips can call; 6 is the object's name
//     ability 1004                 the hero gains it
//     gear 90                      so many pieces for the bag; these are three of each kind
//     give Coins 5000              or anything else in ItemIds
//     panel Gift                   opens it, filled with the example beside its prefab; some have more: AccountSync 2
//     set hero { "Figure": { "recipe": "owl" } }   whatever a prefab can say
//     view 5 0 2                   the camera sees 5 units up and down from x 0, z 2
//     picture file.png
//     strip file.png 8 0.1         eight pictures side by side, 0.1 s apart
//     film file.png 8 5            the same, while a simple player plays
//     state Hero                   prints what this object and those below it are; without a name: everything

namespace {
// The words of one step, after its verb.
class Words {
public:
    explicit Words(std::istringstream& text) : text(text) {}

    template <class T = float>
    T Next() {
        T word;
        if (!(text >> word)) throw std::runtime_error("something is missing or wrong in: " + text.str());
        return word;
    }
    template <class T>
    T Next(T otherwise) {
        return AreOver() ? otherwise : Next<T>();
    }
    bool AreOver() { return (text >> std::ws).eof(); }
    std::string Rest() {
        text >> std::ws;
        return {std::istreambuf_iterator<char>(text), {}};
    }
    Vec2 Place() {
        const float x = Next();
        return {x, Next()};
    }

private:
    std::istringstream& text;
};
}

static constexpr std::chrono::duration<double> frame(0.02);

static void TouchAt(Stage& stage, Vec2 place, bool down) {
    Service<Input>().Touch(place, down);
    stage.Run(frame);
}

static void Key(Stage& stage, const std::string& key, bool down) {
    Service<Input>().Key(key, down);
    stage.Run(frame);
}

static void Tap(Stage& stage, Words& words) {
    const Vec2 place = words.Place();
    TouchAt(stage, place, true);
    TouchAt(stage, place, false);
}

static void Drag(Stage& stage, Words& words) {
    const Vec2 from = Service<Input>().position, to = words.Place();
    const int frames = std::max(1, static_cast<int>(words.Next(0.1f) / 0.02f + 0.5f));
    for (int i = 1; i <= frames; ++i)
        TouchAt(stage, glm::mix(from, to, static_cast<float>(i) / static_cast<float>(frames)), true);
}

static void SpawnIt(Stage&, Words& words) {
    GameObject& object = Spawn(words.Next<std::string>());
    if (const Ref<Canvas> canvas = Scene::Find<Canvas>(); canvas && object.GetInChildren<Graphic>())
        object.SetParent(canvas->gameObject, false);
    const float x = words.Next(0.0f), y = words.Next(0.0f);
    object.transform.localPosition += Vec3(x, y, words.Next(0.0f));
}

static void ChooseHero(Stage&, Words& words) {
    ApplyPrefab(Hero().gameObject, fmt::format("prefabs/heroes/{}.json", words.Next<int>()));
}

static void AddMonster(Stage& stage, Words& words) {
    const int id = words.Next<int>();
    if (words.AreOver()) {
        Scene::Find<TryOut>()->monster = id;
        return;
    }
    const float x = words.Next();
    stage.Run(frame);  // the room may have yet to begin
    EntityList::get_Instance().Spawn(id, {x, 0, words.Next()});
}

static void Do(Stage& stage, Words& words) {
    Unit& unit = *stage.Root().FindBelow(words.Next<std::string>())->Get<Unit>();
    SkillInfo(unit.type, words.Rest()).Invoke(unit);
}

static void GainAbility(Stage&, Words& words) { ItemEffects::Apply(words.Next<int>()); }

static void AddGear(Stage&, Words& words) {
    std::vector<EquipSpec> pieces(words.Next<int>());
    for (int i = 0; i < std::ssize(pieces); ++i) pieces[i] = {1 + i % 6, 1 + i / 18 % 5, i / 90 % 5 * 10};
    EquipData::AddItemsFromSpecs(pieces);
}

static void Give(Stage&, Words& words) {
    const auto item = Value(words.Next<std::string>()).As<ItemIds::Item>();
    GrantRewards({RewardEntry::Of(item, words.Next<int>())}, true);
}

static void Set(Stage& stage, Words& words) {
    GameObject& object = *stage.Root().FindBelow(words.Next<std::string>());
    Service<Assets>().Add("set", words.Rest());
    ApplyPrefab(object, "set");
}

static void View(Stage&, Words& words) {
    Camera& camera = Camera::Main();
    camera.size = words.Next();
    const float x = words.Next(0.0f);
    camera.transform.SetPosition({x, 0, words.Next(0.0f)});
}

using PassTime = std::function<void(std::chrono::duration<double> time)>;

static void Strip(Stage& stage, Words& words, const PassTime& pass) {
    const auto file = words.Next<std::string>();
    const int count = words.Next(1);
    const std::chrono::duration<double> apart(words.Next(0.0));
    std::vector<Pixels> pictures;
    for (int i = 0; i < count; ++i) {
        if (i > 0) pass(apart);
        pictures.push_back(stage.Picture());
    }
    const glm::ivec2 size = pictures[0].size;
    Pixels strip{{size.x * count, size.y}};
    for (int row = 0; row < size.y; ++row)
        for (const Pixels& each : pictures) {
            const auto start = each.bytes.begin() + row * size.x * 4;
            strip.bytes.insert(strip.bytes.end(), start, start + size.x * 4);
        }
    SavePng(file, strip);
}

static void Strip(Stage& stage, Words& words) {
    Strip(stage, words, [&](auto time) { stage.Run(time); });
}

static void Film(Stage& stage, Words& words) {
    SimplePlayer player(stage);
    const auto isCovered = [] {  // between two rooms
        const Ref<GameObject> cover = Scene::Find("Cover");
        return cover && cover->IsActive();
    };
    Strip(stage, words, [&](auto time) {
        player.Play(time);
        while (isCovered()) player.Play(frame);
    });
}

void Stage::Play(const std::string& script) {
    static const std::map<std::string, void (*)(Stage&, Words&)> verbs = {
        {"run", [](Stage& stage, Words& words) { stage.Run(std::chrono::duration<double>(words.Next())); }},
        {"tap", Tap},
        {"press", [](Stage& stage, Words& words) { TouchAt(stage, words.Place(), true); }},
        {"drag", Drag},
        {"release", [](Stage& stage, Words&) { TouchAt(stage, Service<Input>().position, false); }},
        {"hold", [](Stage& stage, Words& words) { Key(stage, words.Next<std::string>(), true); }},
        {"let", [](Stage& stage, Words& words) { Key(stage, words.Next<std::string>(), false); }},
        {"key",
         [](Stage& stage, Words& words) {
             const auto key = words.Next<std::string>();
             Key(stage, key, true);
             Key(stage, key, false);
         }},
        {"spawn", SpawnIt},
        {"scene",
         [](Stage& stage, Words& words) {
             Service<Scene>().Load(words.Next<std::string>());
             stage.Run(frame);
         }},
        {"hero", ChooseHero},
        {"monster", AddMonster},
        {"do", Do},
        {"ability", GainAbility},
        {"gear", AddGear},
        {"give", Give},
        {"set", Set},
        {"panel", [](Stage&, Words& words) { OpenExample(words.Rest()); }},
        {"view", View},
        {"picture", Strip},
        {"strip", Strip},
        {"film", Film},
        {"state", [](Stage& stage, Words& words) { std::cout << stage.State(words.Next(std::string())); }},
    };
    std::string lines = script;
    std::replace(lines.begin(), lines.end(), ';', '\n');
    std::istringstream steps(lines);
    for (std::string step; std::getline(steps, step);) {
        std::istringstream text(step);
        std::string verb;
        if (!(text >> verb)) continue;
        const auto found = verbs.find(verb);
        if (found == verbs.end()) throw std::runtime_error("there is no step " + verb);
        Root();
        Words words(text);
        found->second(*this, words);
    }
}
