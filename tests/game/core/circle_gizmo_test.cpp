#include "game/core/circle_gizmo.h"
#include "tests/test_world.h"

TEST(CircleGizmoTest, GoesRound) {
    TestWorld world;
    GameObject& object = world.SpawnJson(R"({ "Line": {}, "CircleGizmo": { "segments": 4, "centerX": 2 } })");
    world.Run(0.02s);
    const std::vector<Vec3>& points = object.Get<Line>()->points;
    const Vec3 expected[] = {{3, 0, 0}, {2, 1, 0}, {1, 0, 0}, {2, -1, 0}};
    ASSERT_EQ(points.size(), 4u);
    for (int i = 0; i < 4; ++i) EXPECT_LT(glm::distance(points[i], expected[i]), 0.001f) << i;
}
