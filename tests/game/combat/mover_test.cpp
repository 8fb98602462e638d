#include "game/combat/monsters/mover.h"
#include "engine/motion/animator.h"
#include "tests/game/combat/arena.h"

#include <glm/geometric.hpp>

static float Way(const Unit& unit, Vec3 to) { return glm::distance(unit.transform.Position(), to); }

TEST(MoverTest, WalkersAndFlyersGetThereAndStop) {
    for (const int id : {1, 3}) {
        Arena world;
        Monster& monster = world.Put(id, {-8, 0, 14});
        monster.aiState->SetEnabled(false);
        const Vec3 target = monster.transform.Position() + Vec3(8, 0, 0);
        world.Run(0.1s);
        monster.mover->MoveTo(target);
        world.Run(1s);
        EXPECT_NEAR(Way(monster, target), 8 - monster.moveSpeed, 0.4f) << id;
        monster.mover->Stop();
        world.Run(0.5s);
        EXPECT_NEAR(Way(monster, target), 8 - monster.moveSpeed, 0.4f) << id;
        monster.SetMoving(true);
        monster.mover->MoveTo(target);
        world.Run(3s);
        EXPECT_LT(Way(monster, target), 1.1f) << id;
        EXPECT_FALSE(monster.animator->GetBool("moving")) << id;
    }
}

TEST(MoverTest, AWallHoldsNobodyForEver) {
    Arena world;
    Monster& ghost = world.Put(3, {9, 0, 14});
    ghost.aiState->SetEnabled(false);
    world.Run(0.1s);
    ghost.transform.SetPosition(ghost.transform.Position() + Vec3(1.5f, 0, 0));  // pushed into it
    world.Run(0.1s);
    Do(ghost, "StartChase()");
    world.Run(2s);
    EXPECT_LT(Way(ghost, world.middle), 12);
}

TEST(MoverTest, AChargeEndsAtTheHero) {
    Arena world;
    Monster& beetle = world.Put(5, {0, 0, 10});
    beetle.aiState->SetEnabled(false);
    world.Run(0.1s);
    beetle.skill.current = 51;
    Do(beetle, "Channel(13_1.5)");
    world.Run(0.5s);
    EXPECT_TRUE(beetle.skill.isDashing);
    EXPECT_NEAR(Way(beetle, world.middle), 3.5f, 0.4f);
    world.Run(0.6s);
    EXPECT_EQ(world.hero.hp, 400 - beetle.attack.baseValue);
    EXPECT_FALSE(beetle.skill.isDashing);
    EXPECT_NEAR(Way(beetle, world.middle), beetle.Reach() + 2.7f, 0.3f) << "it recoils";
    EXPECT_LT(Way(world.hero, world.middle), 0.1f) << "and does not shove him";
}

// A knight that rides to the right, against the wall and back.
static Monster& Ride(Arena& world) {
    Monster& knight = world.Put(10, {-4, 0, 0});
    knight.aiState->SetEnabled(false);
    world.Run(0.1s);
    knight.transform.SetRotation(FromEuler({0, 90, 0}));
    knight.skill.current = 101;
    world.Sounds();
    Do(knight, "DashReflect(10_1_4113)");
    return knight;
}

TEST(MoverTest, ARideTurnsWhereItsBodyMeetsTheWall) {
    Arena world;
    world.hero.transform.SetPosition(world.middle + Vec3(0, 0, -8));
    const Monster& knight = Ride(world);
    world.Run(2.42s);  // 14.2 units there, 10 back
    EXPECT_NEAR(knight.transform.Position().x, 0.2f, 0.4f);
    EXPECT_EQ(world.Sounds(), "bump ");
}

TEST(MoverTest, ARideEndsAtTheHero) {
    Arena world;
    world.hero.transform.SetPosition(world.middle + Vec3(4, 0, 0));
    const Monster& knight = Ride(world);
    world.Run(1.2s);
    EXPECT_EQ(world.hero.hp, 400 - knight.attack.baseValue);
    EXPECT_FALSE(knight.skill.isDashing);
    EXPECT_NEAR(knight.transform.Position().x, 4 - knight.Reach() - 2.7f, 0.4f) << "it recoils";
}

TEST(MoverTest, WhoeverReachesTheHeroHopsBackAndComesAgain) {
    for (const int kind : {1, 12}) {  // a toadstool walks, a frog leaps
        Arena world;
        Monster& monster = world.Put(kind, {0, 0, 3});
        float farthest = 0;
        for (int i = 0; i < 60; ++i) {
            world.Run(0.1s);
            if (world.hero.hp < 400) farthest = std::max(farthest, Way(monster, world.middle));
        }
        EXPECT_GT(farthest, monster.Reach() + 1.5f) << kind;
        EXPECT_LE(world.hero.hp, 400 - 2 * monster.attack.baseValue) << kind;
    }
}

TEST(MoverTest, HedgehogsRollFromWallToWall) {
    Arena world;
    Monster& hedgehog = world.Put(16, {0, 0, 14});
    const auto ahead = [&] { return hedgehog.transform.Rotation() * Vec3(0, 0, 1); };
    EXPECT_NEAR(std::abs(ahead().x), 0.707f, 0.01f);
    const Vec3 before = ahead();
    world.Run(5s);
    EXPECT_LT(glm::dot(before, ahead()), 0.9f);
    EXPECT_TRUE(BoardBuilder::get_Instance().CellAt(hedgehog.transform.Position()));
}

TEST(MoverTest, RunsAlongTheWallsAndTheMiddle) {
    Arena world;
    world.hero.transform.SetPosition(world.middle + Vec3(8, 0, -8));
    Monster& monster = world.Put(1, {3, 0, 8});
    monster.aiState->SetEnabled(false);
    world.Run(0.1s);
    Do(monster, "ChargeLane(12_3)");
    world.Run(2.5s);
    EXPECT_NEAR(monster.transform.Position().x, 0, 0.5f);
    EXPECT_TRUE(monster.pushImmune);
    world.Run(1s);
    EXPECT_FALSE(monster.pushImmune);

    Do(monster, "LapRun(20_0)");
    world.Run(5s);
    EXPECT_LT(Way(monster, BoardBuilder::get_Instance().EdgePosition(3)), 2);
    EXPECT_FALSE(monster.pushImmune);
}
