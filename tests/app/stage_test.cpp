/*
 * Drives the stage by script, with commands separated by semicolons or line breaks and carried out
 * in order. The first test reads their effects from the input and the world's state, the second
 * from pixels in memory and in a PNG file.
 */
#include "engine/picture/gpu.h"
#include "engine/system/input.h"
#include "tests/test_world.h"

#include <png.h>

TEST(Stage, PlaysAScript) {
    TestWorld world;
    world.Play("press 100 200; drag 200 400 0.1; key Escape");
    const Input& input = Service<Input>();
    EXPECT_TRUE(input.touching);
    EXPECT_EQ(input.position, Vec2(200, 400));
    world.Play("release\nspawn prefabs/units/hero.json 1 0 2; set hero {\"position\": [3, 0, 4]}");
    EXPECT_FALSE(input.touching);
    EXPECT_TRUE(world.State("hero").starts_with("hero 3 0 4 PlayerController "));
    // An unknown command and one that lacks an argument must both throw.
    EXPECT_THROW(world.Play("dance"), std::exception);
    EXPECT_THROW(world.Play("tap 100"), std::exception);
}

TEST(Stage, DrawsWithoutADisplay) {
    Stage stage({.asset = "prefabs/units/hero.json", .picture = {180, 320}});
    // Four bytes a pixel, row by row: for 180 by 320 the middle starts at (160 * 180 + 90) * 4 =
    // 115560.
    const auto inTheMiddle = [](const Pixels& picture) {
        const auto at = picture.bytes.begin() + (picture.size.y / 2 * picture.size.x + picture.size.x / 2) * 4;
        return std::vector(at, at + 4);
    };
    const Pixels before = stage.Picture();
    ASSERT_EQ(before.size, glm::ivec2(180, 320));
    const std::string file = Application::PersistentPath() + "/strip.png";
    stage.Play("set hero {\"Figure\": {\"recipe\": \"toadstool\"}}; view 3; strip " + file + " 2 0.1");
    png_image strip{};
    strip.version = PNG_IMAGE_VERSION;
    EXPECT_TRUE(png_image_begin_read_from_file(&strip, file.c_str()));
    // Two pictures of 180 side by side.
    EXPECT_EQ(glm::ivec2(strip.width, strip.height), glm::ivec2(360, 320));
    png_image_free(&strip);
    EXPECT_NE(inTheMiddle(stage.Picture()), inTheMiddle(before));
}
