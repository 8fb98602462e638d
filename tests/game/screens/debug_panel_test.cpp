#include "game/screens/developer/debug_panel.h"
#include "engine/picture/picture.h"
#include "engine/system/input.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/units/entity_list.h"
#include "game/progress/game_data_manager.h"
#include "game/screens/developer/online_page.h"
#include "tests/game/combat/arena.h"

#include <imgui/imgui.h>

TEST(DebugPanel, RulesTheRoom) {
    TestWorld world("scenes/designer.json");
    world.Run(3s);
    const Ref<Unit> monster = EntityList::get_Instance().units.at(0);
    DebugPanel::SetHealth(5000);
    EXPECT_EQ(monster->hp, 5000);
    DebugPanel::StandStill(true);
    const Vec3 place = monster->transform.Position();
    world.Run(2s);
    EXPECT_LT(glm::distance(monster->transform.Position(), place), 1.5f);  // the hero's shots push it
    DebugPanel::Spawn(1);
    const Ref<Unit> later = EntityList::get_Instance().units.back();
    world.Run(2s);
    EXPECT_LT(glm::distance(later->transform.Position(), {0, 0, 23.4f}), 1.5f);
    DebugPanel::StandStill(false);
    DebugPanel::Order(1);
    world.Run(0.5s);

    DebugPanel panel;
    const auto touch = [&](Vec3 at, bool down) {
        Service<Input>().Touch(Camera::Main().ToScreen(at), down);
        panel.Edit();
        Service<Input>().EndFrame();
    };
    touch(monster->transform.Position(), true);
    touch({2, 0, 14}, true);
    EXPECT_NEAR(monster->transform.Position().z, 14, 0.1);
    touch({2, 0, 14}, false);

    DebugPanel::Spawn(2);
    DebugPanel::FireTestShot();
    const int attack = Hero().attack.current;
    DebugPanel::MakeStrong();
    EXPECT_GT(Hero().attack.current, 3 * attack);
    DebugPanel::KillAll();
    EXPECT_EQ(EntityList::get_Instance().Find(), 0);
}

TEST(DebugPanel, ATargetOnlyStandsThere) {
    Arena world;
    DebugPanel::SpawnTarget(5);
    const Monster& target = dynamic_cast<Monster&>(*EntityList::get_Instance().units.at(0));
    const Vec3 place = target.transform.Position();
    world.Run(4s);
    EXPECT_EQ(target.transform.Position(), place);
}

TEST(DebugPanel, ItsShotHurtsMonsters) {
    Arena world;
    Monster& cactus = world.Put(4, {0, 0, 5});
    world.Run(1s);
    world.hero.attack = {0, 0};
    cactus.maxHp = 1000;
    cactus.SetHp(1000);
    world.hero.transform.SetRotation({1, 0, 0, 0});
    DebugPanel::FireTestShot();
    world.Run(0.5s);
    EXPECT_LE(cactus.hp, 900);
}

namespace {
// A frame in which the developers' window can be drawn.
struct WindowFrame {
    WindowFrame() {
        ImGui::CreateContext();
        ImGuiIO& io = ImGui::GetIO();
        io.IniFilename = nullptr;
        io.DisplaySize = {800, 600};
        io.Fonts->Build();
        ImGui::NewFrame();
    }
    ~WindowFrame() {
        ImGui::EndFrame();
        ImGui::DestroyContext();
    }
};
}

TEST(DebugPanel, TheOnlinePageShowsAllSections) {
    TestWorld world("scenes/home.json");
    const WindowFrame frame;
    ImGui::LogToClipboard(9);  // opens everything
    DrawOnlinePage();
    ImGui::LogFinish();
    const std::string seen = ImGui::GetClipboardText();
    for (const char* each : {"Make up a name", "Nobody is signed in", "There is no report server", "Load all", "MD5"})
        EXPECT_NE(seen.find(each), seen.npos) << each << " isn't in\n" << seen;
}

TEST(DebugPanel, SpaceGivesExperience) {
    TestWorld world("scenes/room.json");
    const int level = GameDataManager::get_Instance().playerLevel.Value().level;
    Service<Input>().Key("Space", true);
    const WindowFrame frame;
    DebugPanel().Draw();
    EXPECT_GT(GameDataManager::get_Instance().playerLevel.Value().level, level);
}

TEST(DebugPanel, LeadsToAnyRoom) {
    TestWorld world("scenes/run.json");
    world.Run(2s);
    DebugPanel::GoToRoom(7);
    world.Run(2s);
    EXPECT_EQ(LevelController::get_Instance().level, 7);
    const std::size_t before = EntityList::get_Instance().units.size();
    EXPECT_GT(before, 0u);
    DebugPanel::SpawnGroup();
    EXPECT_GT(EntityList::get_Instance().units.size(), before);
}
