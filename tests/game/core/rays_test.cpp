/*
 * Places colliders at known spots and checks which of them the ray helpers of GameUtil report, and
 * in what order. The fan and the wide line gather colliders, whereas the aim line stores its
 * corners in a Line as it bounces from wall to wall. The last test needs no world and covers the
 * directions and angles themselves.
 */
#include "game/core/rays.h"
#include "engine/physics/physics.h"
#include "game/core/geometry.h"
#include "tests/test_world.h"

namespace {
// Balls of radius 0.5 at the height of the rays, and a wall.
class RaysTest : public testing::Test {
protected:
    Ref<Collider> Ball(Vec3 place) {
        GameObject& ball = world.SpawnJson(R"({ "SphereCollider": {} })");
        ball.transform.localPosition = place;
        return ball.Get<Collider>();
    }
    TestWorld world;
};
}

TEST_F(RaysTest, AFanMeetsEachOnce) {
    // Several rays may meet one ball, yet it is listed once, and a ball doesn't hide the one
    // behind it. The order isn't that of distance: right is 7.07 away and comes after behindIt at
    // 8.
    const auto ahead = Ball({0, 1, 5}), behindIt = Ball({0, 1, 8}), right = Ball({5, 1, 5}), back = Ball({0, 1, -5});
    world.Run(0.02s);
    GameUtil::Fan fan{.origin = {0, 1, 0}, .rotation = {1, 0, 0, 0}, .halfAngle = 45, .mask = allLayers};
    EXPECT_EQ(GameUtil::RaycastFan(fan), (std::vector{ahead, behindIt, right}));
    fan.rotation = FromEuler({0, 180, 0});
    EXPECT_EQ(GameUtil::RaycastFan(fan), std::vector{back});
    // The near side of the ball at -5 is 4.5 away, just out of reach.
    fan.length = 4;
    EXPECT_TRUE(GameUtil::RaycastFan(fan).empty());
}

TEST_F(RaysTest, ALineHitsWhoeverStandsOnIt) {
    // At width 2 the outer rays run 1 from the middle: they meet onSecond, whose centre is 1 off
    // the second stretch, but miss beside, which begins at 1.5. At width 4 they run 2 away, so
    // beside is hit and onSecond, 0.5 to 1.5 off, falls between two rays.
    const auto onFirst = Ball({0, 2, 5}), onSecond = Ball({5, 2, 11});
    const auto beside = Ball({2, 2, 5});
    Line& line = world.Add<Line>();
    line.startWidth = 2;
    EXPECT_TRUE(GameUtil::LineHits(line, allLayers).empty());
    line.points = {{0, 0, 0}, {0, 0, 3}, {0, 0, 10}, {10, 0, 10}};
    EXPECT_EQ(GameUtil::LineHits(line, allLayers), (std::vector{onFirst, onSecond}));
    line.startWidth = 4;  // a ray in the middle and one on each side
    EXPECT_EQ(GameUtil::LineHits(line, allLayers), (std::vector{onFirst, beside}));
}

TEST_F(RaysTest, AnAimLineBouncesOffWalls) {
    // The boxes turn their faces to the owner at z = 10 and x = 10. From (2, 0) at 45 degrees the
    // ray reaches x = 10 at z = 8, and thrown back it reaches z = 10 at x = 8.
    GameObject& wall = world.SpawnJson(R"({ "BoxCollider": { "size": [20, 4, 2] }, "position": [0, 0, 11] })");
    world.SpawnJson(R"({ "BoxCollider": { "size": [2, 4, 40] }, "position": [11, 0, 0] })");
    GameObject& owner = world.SpawnJson(R"({ "rotation": [0, 45, 0], "position": [2, 0, 0] })");
    world.Run(0.02s);
    const auto line = GameUtil::CreateAimLine(owner, allLayers, 0, 0.2f);
    ASSERT_TRUE(line);
    GameUtil::DrawBounceLine(owner, *line, 1, allLayers);
    ASSERT_EQ(line->points.size(), 3u);  // the right wall, then the far one
    EXPECT_NEAR(line->points[1].z, 8, 0.01f);
    EXPECT_NEAR(line->points[2].x, 8, 0.01f);
    // The extra -45 cancels the owner's turn, so the ray goes straight ahead and keeps x = 2.
    // Without bounces it has a start and an end.
    GameUtil::DrawBounceLine(owner, *line, 0, allLayers, -45);
    EXPECT_EQ(line->points.size(), 2u);
    EXPECT_NEAR(line->points[1].x, 2, 0.01f);
    // Nothing is left straight ahead, and a ray that meets nothing makes no line.
    wall.DestroyNow();
    owner.transform.localRotation = {1, 0, 0, 0};
    EXPECT_FALSE(GameUtil::CreateAimLine(owner, allLayers, 0, 0.2f));
}

TEST(Geometry, KnowsDirections) {
    // Yaw ignores the difference in height and is counted from 0 up, so -x is 270 and not -90.
    EXPECT_EQ(GameUtil::YawTo({0, 5, 0}, {-1, 0, 0}), 270);
    EXPECT_EQ(GameUtil::Direction(Vec3(0)), Vec3(0));
    // An angle is rounded down to a multiple of 45: 44.9 still counts as 0, and 359.9 as 315.
    // Anything outside 0 to below 360 gives (100, 100), which is no direction.
    const std::pair<float, glm::vec2> cases[] = {{0, {0, 1}},       {44.9f, {0, 1}},   {45, {1, 1}},
                                                 {359.9f, {-1, 1}}, {360, {100, 100}}, {-1, {100, 100}}};
    for (const auto& [angle, direction] : cases) EXPECT_EQ(GameUtil::OctantDirection(angle), direction) << angle;
}
