#include "game/ui/joystick_tools.h"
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
    for (const float zone : {0.5f, -0.5f}) {  // a sign doesn't matter
        stick.deadZone = zone;
        EXPECT_EQ(Drag({0.5f, 0}), Vec2(0, 0));
    }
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
    stick.moveThreshold = -1;  // a sign doesn't matter
    Drag({1.5f, 0});
    EXPECT_NEAR(stick.background->OnCanvas().min.x, 200 + 0.5f * 94 - 94, 0.5f);
}

TEST_F(JoystickTest, SteersFromAnywhereInAWideWindow) {
    world.Play("run 0.02; press -500 900");
    EXPECT_TRUE(stick.isHeld);
    world.Play("release; press 1400 100; drag 1500 100");
    EXPECT_EQ(stick.Direction(), Vec2(1, 0));
}

TEST(JoystickTools, PushABodyAndChangeTheStick) {
    TestWorld world("scenes/joystick.json");
    const Vec3& body = world.The<JoystickBodyMover>().transform.localPosition;
    const Vec3 start = body;
    world.Play("run 0.02; press 100 300; drag 160 360; run 0.5");
    EXPECT_GT(body.x, start.x + 0.5f);
    EXPECT_GT(body.z, start.z + 0.5f);

    const FloatingJoystick& stick = world.The<FloatingJoystick>();
    const auto choose = [&](const std::string& side) {
        Button& button = *world.Root().Find("Canvas/" + side)->Get<Button>();
        button.Press();
        button.Release();
    };
    for (const char* side : {"Place/Fixed", "Axes/Horizontal", "SnapX/Snap"}) choose(side);
    EXPECT_TRUE(stick.IsShown());
    world.Play("press 100 300; drag 160 360");
    EXPECT_EQ(stick.Direction(), Vec2(-1, 0)) << "the pad stands in its place";
    EXPECT_EQ(world.The<JoystickSettingsPanel>().readout->text, "Direction -1.00 0.00");
    EXPECT_EQ(world.The<JoystickSettingsPanel>().axisIcon->sprite, "icons/horizontal-flip");
}
