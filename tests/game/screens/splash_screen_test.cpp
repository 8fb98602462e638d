#include "game/screens/splash_screen.h"
#include "tests/test_world.h"

TEST(SplashScreen, ShowsTheLogoForThreeSeconds) {
    const Vec2 upright = SplashScreen::LogoSize(1125, true), lying = SplashScreen::LogoSize(1125, false);
    EXPECT_NEAR(upright.x, 375, 0.01);
    EXPECT_NEAR(upright.y, 263.38, 0.01);
    EXPECT_NEAR(lying.x, 320.36, 0.01);
    EXPECT_NEAR(lying.y, 225, 0.01);

    TestWorld world("scenes/splash.json");
    world.Run(2.9s);
    EXPECT_FLOAT_EQ(world.The<SplashScreen>().logo->Get<RectTransform>()->Size().x, 240);
    EXPECT_EQ(Service<Scene>().current, "scenes/splash.json");
    world.Run(0.2s);
    EXPECT_EQ(Service<Scene>().current, "scenes/launch.json");
}
