#include "game/screens/developer/debug_panel.h"
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/physics/physics.h"
#include "engine/picture/drawing.h"
#include "engine/picture/picture.h"
#include "engine/scene/scene.h"
#include "engine/system/input.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/effects/shadow_pass_switch.h"
#include "game/core/object_pool.h"
#include "game/data/program/resource_version.h"
#include "game/data/tables/json_field.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/level/names.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/one_time_gifts.h"
#include "game/progress/run_start.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/run/names.h"
#include "game/screens/developer/online_page.h"
#include "game/screens/gallery.h"
#include "game/screens/home/home_screen.h"
#include "game/screens/launch_screen.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/virtual_joystick.h"

#include <imgui/imgui.h>
#include <imgui/imgui_stdlib.h>

#include <cmath>

static bool HasHero() { return bool(GameRoot::get_Instance().hero); }

static void ForEachMonster(const std::function<void(Monster&)>& act) {
    for (const auto units = EntityList::get_Instance().units; const Ref<Unit>& each : units)
        if (const auto monster = dynamic_cast<Monster*>(each.Get()); monster && !monster->dead) act(*monster);
}

Monster& DebugPanel::Spawn(int monster) {
    return *EntityList::get_Instance().Spawn(monster, {0, 0, 23.4f}).Get<Monster>();
}

// Others that could have waited in this room.
void DebugPanel::SpawnGroup() {
    const RoomConfig* room = LevelController::get_Instance().currentRoom;
    if (!room) return;
    for (const int each : room->RandomBossGroup())
        if (each != 0) Spawn(each);
}

// The target stands there, whatever it is told.
void DebugPanel::SpawnTarget(int monster) {
    Monster& target = Spawn(monster);
    target.aiState->SetEnabled(false);
    target.aiState = target.gameObject.Add<PassiveStateTimer>();
}

void DebugPanel::StandStill(bool still) {
    BoardBuilder::get_Instance().monstersStandStill = still;
    if (still) ForEachMonster([](Monster& each) { each.StopActions(); });
}

void DebugPanel::SetHealth(int health) {
    ForEachMonster([health](Monster& each) {
        each.maxHp = health;
        each.SetHp(health);
    });
}

void DebugPanel::Order(int attack) {
    ForEachMonster([attack](Monster& each) {
        const std::vector<int>& timelines = each.row->timelineIds;  // those without any strike with their clips
        if (!timelines.empty() && attack > std::ssize(timelines)) return;
        each.pendingEvents = {timelines.empty() ? attack - 1 : timelines[attack - 1]};
        each.aiState->EnterState(MonsterState::Attacking);
    });
}

void DebugPanel::KillAll() {
    ForEachMonster([](Monster& each) { each.Die(); });
}

// What suits him, and much of what helps everybody.
void DebugPanel::MakeStrong() {
    static const std::map<int, std::vector<int>> favourites = {
        {HeroId::Squire, {1018}},
        {HeroId::Lamplighter, {2001, 2004, 2005, 2006, 2006, 2008, 2008, 2005, 2002}},
        {HeroId::Smith, {3009, 3007, 3007, 3007, 3007, 3007, 3007, 3007, 3007, 3007, 3007, 3008, 3001}},
        {HeroId::Stargazer, {4029, 4014, 4019, 4024, 4030, 4031}},
        {HeroId::Jester, {}},
    };
    PlayerController& hero = Hero();
    for (const int id : favourites.at(hero.heroKind)) ItemEffects::Apply(id);
    for (int i = 0; i < 30; ++i)
        for (const int id : {2, 3, 2018}) ItemEffects::Apply(id);
    for (const int id : {503, 502}) ItemEffects::Apply(id);
    for (const int id : {2001, 2002}) PlayerSkillSet::Add(id);
    hero.SetHp(hero.maxHp);
}

void DebugPanel::FireTestShot() {
    const Transform& muzzle = Hero().firePoint->transform;
    DamageInfo damage = Hero().CreateDamage();
    damage.amount = 100;
    Fire("spark", {.place = muzzle.Position(), .rotation = muzzle.Rotation(), .damage = damage, .speed = 25});
}

void DebugPanel::GoToRoom(int room) {
    LevelController& run = LevelController::get_Instance();
    run.level = room - 1;
    run.NextRoom();
}

void DebugPanel::Restart() {
    GameProgress::NewGame();
    GameRoot::get_Instance().SwitchStage(GameRoot::get_Instance().currentStage);
}

void DebugPanel::CountFrame() {
    const double now = Service<Clock>().sinceBoot;
    constexpr double sample = 0.1;
    ++frameCount;
    if (now - sampleStart < sample) return;
    fps = static_cast<float>(frameCount / (now - sampleStart));
    frameCount = 0;
    sampleStart = now;
}

void DebugPanel::Draw() {
    CountFrame();
    isHidden ^= Input::WentDown("F10");
    if (Input::WentDown("Space") && !ImGui::GetIO().WantTextInput) GameDataManager::AddExperience(1000);
    if (const auto joystick = Scene::Find<VirtualJoystick>()) joystick->SetEnabled(!editMode);
    if (editMode) Edit();
    if (HasHero()) HearOrders();
    if (showsIds) DrawLabels();
    if (isHidden) return;
    ImGui::SetNextWindowCollapsed(true, ImGuiCond_FirstUseEver);
    ImGui::SetNextWindowSize({360, 560}, ImGuiCond_FirstUseEver);
    if (ImGui::Begin(fmt::format("Developers ({:.0f} frames)###developers", fps).c_str())) {
        if (HasHero()) {
            DrawMonsters();
            DrawHero();
            DrawRun();
        } else DrawHome();
        DrawScreen();
        DrawStart();
        if (ImGui::CollapsingHeader("Online")) DrawOnlinePage();
    }
    ImGui::End();
}

static void List(const char* title, bool& isShown, std::string& wanted, const std::map<int, std::string>& rows) {
    if (!isShown) return;
    ImGui::SetNextWindowSize({300, 500}, ImGuiCond_FirstUseEver);
    if (ImGui::Begin(title, &isShown)) {
        ImGui::InputText("Search", &wanted);
        for (const auto& [id, name] : rows)
            if (const std::string line = fmt::format("{}  {}", id, name); line.find(wanted) != line.npos)
                ImGui::TextUnformatted(line.c_str());
    }
    ImGui::End();
}

static std::string FigureOf(const MonsterRow& row) {
    const JsonField prefab(Service<Assets>().Load(fmt::format(Prefabs::monster, row.modelId)));
    return prefab.Get("children").Get("Body/Look").Get("Figure").Get("recipe").ToStringValue();
}

void DebugPanel::DrawMonsters() {
    if (!ImGui::CollapsingHeader("Monsters", ImGuiTreeNodeFlags_DefaultOpen)) return;
    const EntityList& all = EntityList::get_Instance();
    ImGui::Text("%d here, %d with all that will come out of them", static_cast<int>(all.units.size()), all.CountAll());
    ImGui::InputInt("Number", &monster);
    if (ImGui::Button("Spawn")) Spawn(monster);
    ImGui::SameLine();
    if (ImGui::Button("A target")) SpawnTarget(monster);
    ImGui::SameLine();
    if (ImGui::Button("A group")) SpawnGroup();
    ImGui::SameLine();
    if (ImGui::Button("Defeat all")) KillAll();
    if (const auto board = GameRoot::get_Instance().levelObject)
        if (bool areStill = board->monstersStandStill; ImGui::Checkbox("They stand still", &areStill))
            StandStill(areStill);
    ImGui::InputInt("Health", &health);
    ImGui::SameLine();
    if (ImGui::Button("Set")) SetHealth(health);
    ImGui::Checkbox("Log what hits them", &GameRoot::get_Instance().damageLog);
    ImGui::Checkbox("Keys 1 to 5 are orders", &keysEnabled);
    ImGui::Checkbox("Show numbers", &showsIds);
    ImGui::Checkbox("List of monsters", &showsMonsters);
    std::map<int, std::string> names;
    if (showsMonsters)
        for (const auto& [id, row] : DataTable<MonsterRow>::get_Rows()) names[id] = FigureOf(row);
    List("Monsters", showsMonsters, found, names);
}

void DebugPanel::DrawHero() {
    if (!ImGui::CollapsingHeader("Hero")) return;
    ImGui::InputInt("Ability", &ability);
    ImGui::SameLine();
    if (ImGui::Button("Gain##ability")) ItemEffects::Apply(ability);
    ImGui::InputInt("Skill", &skill);
    ImGui::SameLine();
    if (ImGui::Button("Gain##skill")) PlayerSkillSet::Add(skill);
    if (ImGui::Button("Make him strong")) MakeStrong();
    ImGui::SameLine();
    if (ImGui::Button("Test shot")) FireTestShot();
    ImGui::TextUnformatted(marked ? "Shift 2 takes him back to the mark" : "Shift 1 marks where he stands");
    ImGui::Checkbox("List of abilities", &showsAbilities);
    std::map<int, std::string> names;
    if (showsAbilities)
        for (const auto& [id, row] : DataTable<AbilityRow>::get_Rows())
            names[id] = Localization::Get(fmt::format("ability_{}", id));
    List("Abilities", showsAbilities, found, names);
}

void DebugPanel::DrawRun() {
    if (!ImGui::CollapsingHeader("Run")) return;
    const int now = LevelController::get_Instance().level;
    ImGui::Text("Room %d, in endless play on stage %d", now, LevelController::StageOfLevel(now));
    ImGui::InputInt("Room", &room);
    ImGui::SameLine();
    if (ImGui::Button("Go there")) GoToRoom(room);
    if (ImGui::Button("Empty the room")) LevelController::get_Instance().ResetRoomObjects();
    ImGui::SameLine();
    if (ImGui::Button("Begin anew")) Restart();
    ImGui::InputText("Object", &pooled);
    ImGui::SameLine();
    if (ImGui::Button("Put it there"))
        ObjectPool::Spawn(pooled, GameRoot::get_Instance().levelObject->gameObject, {0, 0, 20});
    ImGui::Checkbox("The finger moves things", &editMode);
}

// Of all figures that are here now.
void DebugPanel::ShowShadows(bool on) {
    GameObject& scene = Service<Scene>().root;
    const Ref<ShadowPassSwitch> known = scene.Get<ShadowPassSwitch>();
    ShadowPassSwitch& shadows = known ? *known : scene.Add<ShadowPassSwitch>();
    on ? shadows.Enable() : shadows.Disable();
}

void DebugPanel::DrawScreen() {
    if (!ImGui::CollapsingHeader("Screen")) return;
    const auto hud = Service<Scene>().root.Find("Canvas/Hud");
    if (hud)
        for (const auto& each : hud->Children())
            if (bool isSeen = each->IsActiveSelf(); ImGui::Checkbox(each->name.c_str(), &isSeen))
                each->SetActive(isSeen);
    if (ImGui::Button("Shadows")) ShowShadows(true);
    ImGui::SameLine();
    if (ImGui::Button("No shadows")) ShowShadows(false);
    bool isLow = GameRoot::get_Instance().lowQuality;
    if (ImGui::Checkbox("For slow machines", &isLow)) GameRoot::get_Instance().SetQualityLevel(isLow ? 0 : 2);
    for (const auto& [name, number] : TypeOf<GameMode>().members)
        if (ImGui::RadioButton(std::string(name).c_str(), GameRoot::get_Instance().mode == GameMode(number)))
            GameRoot::get_Instance().mode = GameMode(number);
    if (ImGui::Button("Finish all chapters")) ConfigTableLoader::CompleteAllLevels();
    for (const auto& [name, id] : TypeOf<PanelId>().members)
        if (ImGui::Selectable(std::string(name).c_str())) OpenExample(PanelId(id));
}

void DebugPanel::OpenLevelFromTable() {
    const int chapter = DataTable<LevelRow>::Need(1).id;
    NoteRun({.chapter = chapter});
    GameRoot::get_Instance().SwitchStage(chapter);
}

void DebugPanel::ShowWithTarget() {
    if (const auto home = Scene::Find<HomeScreen>()) home->gameObject.SetActive(true);
    EventBus::Send(Events::openPage, HomePage::Battle);
}

void DebugPanel::DrawHome() {
    if (!ImGui::CollapsingHeader("Home")) return;
    if (ImGui::Button("Into the first chapter")) OpenLevelFromTable();
    if (ImGui::Button("Show the home screen")) ShowWithTarget();
    if (ImGui::Button("Owe the player an apology")) OneTimeGifts::OrderCompensation();
}

// What these buttons show is seen only while the game starts, so it starts again.
void DebugPanel::DrawStart() {
    if (!ImGui::CollapsingHeader("Start")) return;
    if (ImGui::Button("Stop a download")) ResourceVersion::CancelDownload();
    static constexpr std::pair<const char*, void (LaunchScreen::*)()> all[] = {
        {"Offer a download", &LaunchScreen::ShowDownloadOffer},
        {"A download that fails", &LaunchScreen::StartDownload},
        {"Offer an update", &LaunchScreen::ShowUpdatePrompt}};
    for (const auto& [name, show] : all) {
        if (!ImGui::Button(name)) continue;
        Service<Scene>().Load(Scenes::launch);
        PerFrameCallbacker::AddTimer(
            {}, [show = show] { ((*Scene::Find<LaunchScreen>()).*show)(); }, false, 0.3f);
    }
}

static ImVec2 OnScreen(Vec3 place) {  // in pixels
    const Drawing& drawing = Service<Drawing>();
    const glm::vec4 toClip = drawing.CanvasToClip();
    const Vec2 clip = Camera::Main().ToScreen(place) * Vec2(toClip) + Vec2(toClip.z, toClip.w);
    const ImVec2 size = ImGui::GetIO().DisplaySize;
    return {(clip.x + 1) / 2 * size.x, (1 - clip.y) / 2 * size.y};
}

void DebugPanel::DrawLabels() const {
    ForEachMonster([](const Monster& each) {
        const std::string number = std::to_string(each.row->id);
        ImGui::GetForegroundDrawList()->AddText(nullptr, 32, OnScreen(each.transform.Position() + Vec3(0, 2, 0)),
                                                IM_COL32(255, 0, 0, 255), number.c_str());
    });
}

void DebugPanel::HearOrders() {
    if (Input::IsDown("Left Shift") || Input::IsDown("Right Shift")) return MarkPlace();
    for (int attack = 1; keysEnabled && attack <= 5; ++attack)
        if (Input::WentDown(std::to_string(attack))) Order(attack);
}

void DebugPanel::MarkPlace() {
    if (Input::WentDown("1")) marked = Hero().transform.Position();
    if (Input::WentDown("2") && marked) Hero().transform.SetPosition(*marked);
}

void DebugPanel::Edit() {
    const Input& finger = Service<Input>();
    if (finger.touchEnded) picked = nullptr;
    if (!finger.touching) return;
    const Vec3 place = Camera::Main().ToGround(finger.position);
    constexpr unsigned movable =
        1u << Layers::walker | 1u << Layers::flyer | 1u << Layers::obstacle | 1u << Layers::water;
    if (finger.touchBegan) {
        const auto found = Physics::Overlap(place, 0.5f, movable);
        picked = found.empty() ? nullptr : Ref(found[0]->gameObject);
    }
    if (!picked) return;
    const bool isUnit = bool(picked->Get<Unit>());
    const auto onGrid = [](float value) { return 2 * std::trunc(value / 2); };
    picked->transform.SetPosition(isUnit ? place : Vec3(onGrid(place.x), 0, onGrid(place.z)));
}
