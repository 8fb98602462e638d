#include "game/level/fall_zone.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/player_controller.h"
#include "game/run/level_controller.h"
#include "game/services/analytics.h"
#include "tests/test_world.h"

TEST(FallZone, TakesAShareOfTheHerosHealthAndIsReported) {
    TestWorld world("scenes/run.json");
    world.Run(0.1s);
    std::string reports;
    Service<Analytics>().onEvent.Add(
        {}, [&](const std::string& name, const std::string& value) { reports += name + ": " + value + "; "; });
    LevelController::get_Instance().roomFinished = false;
    PlayerController& hero = world.The<PlayerController>();
    hero.hitCooldown = 0;
    FallZone& zone = world.Add<FallZone>();
    const std::pair<int, int> cases[] = {{17, 5}, {5, 2}, {15, 4}};  // halves round to even
    for (const auto& [health, loss] : cases) {
        hero.maxHp = health;
        hero.SetHp(health);
        zone.OnTriggerEnter(*hero.hitCollider);
        EXPECT_EQ(hero.hp, health - loss);
    }
    EXPECT_EQ(reports, "fall: Adventure_1_0; fall: Adventure_1_0; fall: Adventure_1_0; ");
}
