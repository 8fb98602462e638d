#include "game/screens/developer/debug_panel.h"
#include "engine/picture/picture.h"
#include "engine/system/input.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/units/entity_list.h"
#include "tests/test_world.h"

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

TEST(DebugPanel, LeadsToAnyRoom) {
    TestWorld world("scenes/run.json");
    world.Run(2s);
    DebugPanel::GoToRoom(7);
    world.Run(2s);
    EXPECT_EQ(LevelController::get_Instance().GetLevel(), 7);
    EXPECT_FALSE(EntityList::get_Instance().units.empty());
}
