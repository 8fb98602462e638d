#include "app/stage.h"
#include "engine/base/log.h"
#include "engine/picture/drawing.h"
#include "engine/scene/prefab.h"
#include "engine/sound/sound.h"
#include "engine/system/web_request.h"
#include "engine/system/window.h"
#include "engine/ui/ui.h"
#include "game/save/held_value.h"
#include "game/save/save_store.h"

#include <fmt/format.h>

#include <cmath>
#include <filesystem>

using namespace std::chrono_literals;

static std::string logged;

Stage::Stage(const Settings& settings) : settings(settings) {
    logListener = [](const std::string& line) { logged += line + '\n'; };
    debugLog = false;
    static std::map<const void*, HeldValue> held;
    HeldValue::all = &held;
    if (settings.picture.x > 0)
        window = std::make_unique<Window>(Window::Settings{.visible = false, .size = settings.picture});
    std::filesystem::create_directory(folder.path + "/home");
    Restart();
}

void Stage::Restart(bool sameSession) {
    Clock clock;  // a new game, but the time of day goes on
    if (game) clock.sinceBoot = Service<Clock>().sinceBoot, clock.date = Service<Clock>().date;
    End();
    game = std::make_unique<Game>(GameSettings{.seed = settings.seed,
                                               .clock = clock,
                                               .application = {.dataFolder = folder.path,
                                                               .pictureFolder = folder.path + "/pictures",
                                                               .home = folder.path + "/home",
                                                               .locale = "en_US",
                                                               .goesOn = sameSession},
                                               .picture = settings.picture,
                                               .withLibrary = settings.withLibrary,
                                               .threads = false});
    for (auto& [value, each] : *HeldValue::all)  // what each start works out anew needn't be saved
        if (each.save == &Service<SaveStore>()) each.before = each.bytes();
    if (window) Service<Drawing>().photographs = 1000, Service<Drawing>().album.Grow();  // so that no figure is missing
    Service<Application>().online = false;
    Service<Application>().open = [](const std::string&) {};
    Service<WebRequests>().standIn = [](const WebRequest&) { return WebAnswer{.error = "there is no network"}; };
    Service<Sound>().onPlay.Add({}, [this](const std::string& name) { sounds += name + ' '; });
    if (settings.asset.empty()) return;
    const bool isScene = settings.asset.starts_with("scenes/");
    Service<Scene>().Load(isScene ? settings.asset : "scenes/stage.json");
    Game::Frame(0);
    if (!isScene) Play("spawn " + settings.asset);
}

// Whatever has changed since the start is lost now, unless it stands in the save.
void Stage::End() {
    if (!game) return;
    Root();
    for (const auto& [value, each] : *HeldValue::all) {
        if (each.save != &Service<SaveStore>() || !SaveStore::IsSavingEnabled()) continue;
        const std::string now = each.bytes(), saved = SaveStore::ReadBytes(each.key).value_or("");
        if (now != each.before && now != saved)
            ::Log(fmt::format("{} was changed but not saved: {}, in the save {}", each.key, now, saved));
    }
    game.reset();
}

Stage::~Stage() = default;

GameObject& Stage::Root() {
    game->services.Use();
    return Service<Scene>().root;
}

void Stage::Run(std::chrono::duration<double> time) {
    Root();
    for (long frames = std::lround(time / 0.02s); frames > 0; --frames) {
        Game::Frame(0.02f);
        if (Service<Application>().restarting) Restart(true);
    }
}

Pixels Stage::Picture() {
    Root();
    Service<Drawing>().Draw();
    return Service<Drawing>().frame.Read();
}

static void Describe(const GameObject& object, std::string& text) {
    if (!object.IsActive()) return;
    const Vec3 position = object.transform.Position();
    text += fmt::format("{} {} {} {}", object.Describe(), position.x, position.y, position.z);
    for (const auto& component : object.Components()) text.append(" ").append(component->type.name);
    if (const Ref<Text> words = object.Get<Text>()) text += " \"" + words->text + '"';
    text += '\n';
    for (const auto& child : object.Children()) Describe(*child, text);
}

std::string Stage::State(const std::string& name) {
    GameObject& root = Root();
    std::string text;
    Describe(name.empty() ? root : *root.FindBelow(name), text);
    return text;
}

std::string Stage::Sounds() { return std::exchange(sounds, ""); }

std::string Stage::Log() { return std::exchange(logged, ""); }
