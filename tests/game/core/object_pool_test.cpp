#include "game/core/object_pool.h"
#include "tests/test_world.h"

TEST(ObjectPool, WakesTheOldestThatStillSleeps) {
    TestWorld world("scenes/room.json");
    const Ref<GameObject> parent = Scene::Find("Drops");
    std::vector<Ref<GameObject>> shots;
    for (int i = 0; i < 3; ++i) shots.push_back(ObjectPool::Spawn("orb", parent, {i, 0, 0}));
    for (const auto& each : shots)
        for (int twice = 0; twice < 2; ++twice) ObjectPool::Recycle(*each);
    EXPECT_FALSE(shots[0]->IsActive());
    shots[1]->Destroy();
    world.Run(0.02s);
    EXPECT_EQ(ObjectPool::Spawn("orb", {}, {7, 8, 9}), shots[0]);
    EXPECT_EQ(shots[0]->transform.Position(), Vec3(7, 8, 9));
    EXPECT_EQ(shots[0]->transform.localRotation, Quat(1, 0, 0, 0));
    EXPECT_EQ(shots[0]->Parent(), &Service<Scene>().root);
    EXPECT_EQ(ObjectPool::Spawn("orb"), shots[2]);
    EXPECT_EQ(shots[2]->transform.localPosition, Vec3(0));  // that of the prefab
    EXPECT_FALSE(ObjectPool::Spawn("orb") == shots[0]);
}

TEST(ObjectPool, SaysWhatIsMissing) {
    TestWorld world;
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(ObjectPool::Spawn("unicorn"));
    EXPECT_EQ(world.Log(), "tables/prefabs.json: there is no unicorn\ntables/prefabs.json: there is no unicorn\n");
}
