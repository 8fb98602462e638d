#include "game/ui/virtual_joystick.h"
#include "tests/test_world.h"

namespace {
// A pad with a radius of 94 somewhere on the screen.
class JoystickTest : public testing::Test {
protected:
    Vec2 Drag(Vec2 radii) {
        stick.OnTouchDown({Vec2(200, 300), {0, 0}});
        stick.OnTouchDrag({Vec2(200, 300) + radii * 94.0f, {0, 0}});
        return stick.Direction();
    }

    TestWorld world{"scenes/run.json"};
    FloatingJoystick& stick = world.The<FloatingJoystick>();
};
}

TEST_F(JoystickTest, FollowsTheFinger) {
    world.Run(0.02s);
    EXPECT_FALSE(stick.IsShown());
    EXPECT_EQ(Drag({0.5f, 0}), Vec2(0.5f, 0));
    EXPECT_TRUE(stick.IsShown());
    EXPECT_EQ(Drag({0, -3}), Vec2(0, -1));
    stick.deadZone = 0.5f;
    EXPECT_EQ(Drag({0.5f, 0}), Vec2(0, 0));
    stick.OnTouchUp({});
    EXPECT_FALSE(stick.IsShown());
    EXPECT_EQ(stick.Direction(), Vec2(0, 0));
}

TEST_F(JoystickTest, SnapsToEightDirections) {
    world.Run(0.02s);
    stick.snapHorizontal = stick.snapVertical = true;
    const struct {
        float degrees;  // from straight up, to the right
        Vec2 direction;
    } cases[] = {{0, {0, 1}}, {20, {0, 1}}, {45, {1, 1}}, {80, {1, 0}}, {-100, {-1, 0}}, {170, {0, -1}}};
    for (const auto& [degrees, direction] : cases) {
        const float angle = glm::radians(degrees);
        EXPECT_EQ(Drag({std::sin(angle), std::cos(angle)}), direction) << degrees;
    }
}

TEST_F(JoystickTest, PadFollowsWhenTheFingerGoesTooFar) {
    world.Run(0.02s);
    stick.SetMode(JoystickMode::Following);
    Drag({1.5f, 0});
    EXPECT_NEAR(stick.background->OnCanvas().min.x, 200 + 0.5f * 94 - 94, 0.5f);
}
