#include "game/screens/battle_hud.h"
#include "engine/ui/controls.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/units/names.h"
#include "game/framework/event_bus.h"
#include "game/run/level_controller.h"
#include "tests/test_world.h"

namespace {
class BattleHudTest : public testing::Test {
protected:
    BattleHudTest() { world.Run(0.1s); }
    std::string Experience() const {
        return fmt::format("{} {}/{}", hud.levelText->text, hud.expBar->value, hud.expBar->max);
    }

    TestWorld world{"scenes/room.json"};
    PlayerController& hero = world.The<PlayerController>();
    BattleHud& hud = *world.Spawn("prefabs/ui/battle_hud.json").Get<BattleHud>();
};
}

TEST_F(BattleHudTest, ShowsHowTheHeroIs) {
    hero.SetHp(42);
    LevelController::get_Instance().level = 6;
    world.Run(0.04s);
    EXPECT_EQ(hud.healthText->text, "42");
    EXPECT_EQ(hud.healthBar->max, hero.maxHp);
    EXPECT_EQ(hud.roomText->text, "Room 6");
}

TEST_F(BattleHudTest, CountsCoinsOneByOne) {
    hero.experience.runCoins = 50;
    world.Run(0.4s);
    EXPECT_EQ(hud.coinText->text, "20");
    world.Run(1s);
    EXPECT_EQ(hud.coinText->text, "50");
}

TEST_F(BattleHudTest, ShowsExperienceUpToTheHighestLevel) {
    HeroExperience& experience = hero.experience;
    experience.runLevel = 4, experience.exp = 30, experience.expNeeded = 90;
    EventBus::Send(Events::heroProgress);
    EXPECT_EQ(Experience(), "Lv 4 30/90");
    experience.runLevel = 11;
    EventBus::Send(Events::heroProgress);
    EXPECT_EQ(Experience(), "Lv max 0/90");
    LevelController::get_Instance().mode = Mode::Endless;
    EventBus::Send(Events::heroProgress);
    EXPECT_EQ(Experience(), "Lv 11 30/90");
}

TEST_F(BattleHudTest, ShowsTheBossInsteadOfExperience) {
    hud.ShowBossBar(500);
    EXPECT_TRUE(hud.bossGroup->IsActive());
    EXPECT_FALSE(hud.expBar->IsActive());
    EXPECT_EQ(hud.bossTrailBar->value, 500);
    EventBus::Send(Events::bossHealth);  // there is none left
    EXPECT_FALSE(hud.bossGroup->IsActive());
    EXPECT_TRUE(hud.expBar->IsActive());
}
