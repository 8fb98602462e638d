/*
 * Spawns, recycles and spawns again, and compares the references to see whether the pool handed
 * out the same object or another. What comes back must be in the order of recycling and look like
 * its prefab, whatever was done to it before. The names come from a table of prefabs, and one that
 * isn't there gives an empty reference and a line in the log.
 */
#include "game/core/object_pool.h"
#include "engine/base/assets.h"
#include "engine/physics/physics.h"
#include "tests/test_world.h"

TEST(ObjectPool, WakesTheOldestThatStillSleeps) {
    TestWorld world("scenes/room.json");
    const Ref<GameObject> parent = Scene::Find("Drops");
    std::vector<Ref<GameObject>> shots;
    for (int i = 0; i < 3; ++i) shots.push_back(ObjectPool::Spawn("orb", parent, {i, 0, 0}));
    // The second call must not queue the object again, or the last spawn below would hand out
    // shots[0] while it is in use.
    for (const auto& each : shots)
        for (int twice = 0; twice < 2; ++twice) ObjectPool::Recycle(*each);
    EXPECT_FALSE(shots[0]->IsActive());
    // Destroyed while it sleeps, so the pool has to pass over it: after shots[0] comes shots[2].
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

// Also each kind that the game has: a field that can't be put back is logged.
TEST(ObjectPool, PutsThePrefabsFieldsBack) {
    TestWorld world("scenes/room.json");
    OrderedMap<std::string, std::string> kinds;
    Service<Assets>().LoadInto(kinds, "tables/prefabs.json");
    for (const auto& [name, prefab] : kinds) {
        const Ref<GameObject> object = ObjectPool::Spawn(name);
        ObjectPool::Recycle(*object);
        EXPECT_EQ(ObjectPool::Spawn(name), object);
    }
    const Ref<GameObject> shot = ObjectPool::Spawn("comet1");
    const auto body = shot->Get<SphereCollider>();
    // Each value differs from that of the prefab, so the checks can't pass by chance: layer 20,
    // radius 0.8, enabled.
    shot->layer = 31;
    body->radius = 5;
    body->SetEnabled(false);
    ObjectPool::Recycle(*shot);
    EXPECT_EQ(ObjectPool::Spawn("comet1"), shot);
    EXPECT_EQ(shot->layer, 20);
    EXPECT_EQ(body->radius, 0.8f);
    EXPECT_TRUE(body->IsActive());
}

TEST(ObjectPool, SaysWhatIsMissing) {
    TestWorld world;
    // Twice, since a failed name has to be logged at each attempt and not just at the first.
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(ObjectPool::Spawn("unicorn"));
    EXPECT_EQ(world.Log(), "tables/prefabs.json: there is no unicorn\ntables/prefabs.json: there is no unicorn\n");
}
