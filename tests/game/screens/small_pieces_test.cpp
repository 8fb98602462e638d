#include "game/screens/developer/small_pieces.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "tests/test_world.h"

TEST(SmallPieces, AChargeLeavesAfterimagesAndAShotDrums) {
    TestWorld world("scenes/pieces.json");
    world.Run(0.8s);
    std::set<float> places;
    for (const auto& each : Scene::Find("Effects")->GetAllInChildren<Animator>(false))
        places.insert(each->transform.Position().x);
    EXPECT_EQ(places.size(), 4u) << "each stays where he was";
    world.The<SmallPieces>().Strike();
    world.Run(0.6s);
    EXPECT_EQ(world.Sounds(), "");
    EXPECT_FALSE(Scene::Find("Effects")->GetInChildren<Animator>()->gameObject.IsActive());
    world.Run(0.6s);
    EXPECT_EQ(world.Sounds(), "drum wall_hit ");
}

TEST(SmallPieces, PlaySounds) {
    TestWorld world("scenes/pieces.json");
    for (const char* name : {"Loop/Play", "Pitch/High"})
        world.Click(*world.The<SmallPieces>().gameObject.Find(name)->Get<Button>());
    EXPECT_EQ(world.Sounds(), "steps coin ");
}
