#include "game/level/try_out.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "game/combat/hero/bouncing_shot.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/mover.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/shots/tag_hit_projectile.h"
#include "game/combat/units/entity_list.h"
#include "game/run/level_controller.h"
#include "tests/test_world.h"

TEST(TryOutTest, TheChosenTwoMeetAgainAndAgain) {
    TestWorld world("scenes/designer.json");
    world.Play("hero 3; monster 5; run 1");
    EXPECT_EQ(Hero().heroKind, 3);
    Hero().experience.levelCap = 0;  // nothing to choose in between
    EXPECT_EQ(Hero().bulletPrefab, "hero bomb");
    for (int fight = 0; fight < 2; ++fight) {
        const auto& monsters = EntityList::get_Instance().units;
        ASSERT_EQ(monsters.size(), 1u);
        EXPECT_EQ(dynamic_cast<const Monster&>(*monsters[0]).row->id, 5);
        world.Run(2s);  // fresh monsters cannot be hurt
        monsters[0]->TakeHit({.lethal = true});
        world.Run(1s);
        EXPECT_TRUE(LevelController::get_Instance().roomFinished);
        world.Run(4s);
    }
}

TEST(TryOutTest, ShowsWhatNoFightUsesYet) {
    TestWorld world("scenes/designer.json");
    world.Play("monster 4; set Oddities { \"active\": true }");
    world.The<TryOut>().abilities = {1004};
    Hero().driver->SetEnabled(false);  // he only looks on
    world.Run(4s);
    const Ref<GameObject> pumpkin = Scene::Find("Pumpkin");
    EXPECT_NEAR(glm::length(pumpkin->Get<Rigidbody>()->velocity), ForwardMover::bounceSpeed, 0.1f);
    EXPECT_LT(std::abs(pumpkin->transform.Position().x), 11);
    EXPECT_TRUE(ItemEffects::HasItem(1004));
    EXPECT_TRUE(world.Root().GetInChildren<BouncingShot>());
    EXPECT_TRUE(world.Root().GetInChildren<TagHitProjectile>());
    EXPECT_TRUE(EntityList::get_Instance().units.at(0)->attractor.object) << "the lure has just been there";
}
