/*
 * Spawns small scene effects from JSON and reads the result off the components they drive: the
 * points and texture offset of a Line, the shadow flag of figures, the audio sources that play.
 * World time passes in world.Run, and the shared Clock service can pause or slow it. Within a test
 * the later checks build on the state that the earlier steps left.
 */
#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/picture/picture.h"
#include "engine/sound/sound.h"
#include "game/core/effects/lightning_line.h"
#include "game/core/effects/shadow_pass_switch.h"
#include "game/core/effects/state_loop_sound.h"
#include "game/core/effects/texture_scroller.h"
#include "tests/test_world.h"

TEST(LightningLine, StrikesAnewInEveryFrame) {
    TestWorld world;
    LightningLine& bolt = *world.SpawnJson(R"({ "Line": {}, "LightningLine": { "height": 1 } })").Get<LightningLine>();
    const std::vector<Vec3>& points = bolt.gameObject.Get<Line>()->points;
    GameObject& target = world.SpawnJson(R"({ "position": [0, 0, 20] })");
    bolt.startPoint = Vec3(4, 0, 0);
    world.Run(0.02s);
    EXPECT_TRUE(points.empty());  // it strikes nobody
    // The line runs from the end object back to startPoint, both raised by the height of 1: (0, 0,
    // 20) becomes (0, 1, 20) and (4, 0, 0) becomes (4, 1, 0). Its 17 points make 16 pieces.
    bolt.endObject = target;
    world.Run(0.02s);
    ASSERT_EQ(points.size(), 17u);
    EXPECT_EQ(points.front(), Vec3(0, 1, 20));
    EXPECT_EQ(points.back(), Vec3(4, 1, 0));

    // A copy, because points refers to the live vector of the Line and would be compared with
    // itself.
    const auto before = points;
    Service<Clock>().isPaused = true;
    world.Run(0.1s);
    EXPECT_EQ(points, before);
    Service<Clock>().isPaused = false;
    target.DestroyNow();
    world.Run(0.02s);
    EXPECT_NE(points, before);
    EXPECT_EQ(points.front(), Vec3(0, 1, 20));  // where it was
    // With so high a limit the line isn't split any more, which leaves its two ends.
    bolt.minDisplacement = 16;
    world.Run(0.02s);
    EXPECT_EQ(points.size(), 2u);
}

TEST(TextureScroller, MovesThePictureAlongItsLine) {
    TestWorld world;
    const Line& beam =
        *world.SpawnJson(R"({ "Line": { "textureOffset": 2 }, "TextureScroller": { "speed": -3 } })").Get<Line>();
    // 2 - 3 * 0.5 = 0.5.
    world.Run(0.5s);
    EXPECT_NEAR(beam.textureOffset, 0.5f, 0.001f);
}

TEST(ShadowPassSwitch, ServesAllFiguresBelow) {
    TestWorld world;
    // Far hangs below a group without a figure of its own, so a switch that looked at direct
    // children alone would miss it.
    GameObject& room = world.SpawnJson(R"({ "ShadowPassSwitch": {}, "children": {
        "Near": { "Figure": {} }, "Group": { "children": { "Far": { "Figure": {} } } } } })");
    for (const bool on : {false, true}) {
        on ? room.Get<ShadowPassSwitch>()->Enable() : room.Get<ShadowPassSwitch>()->Disable();
        for (const auto& each : room.GetAllInChildren<Figure>()) EXPECT_EQ(each->shadow, on);
    }
}

TEST(StateLoopSound, LastsAsLongAsItsClip) {
    TestWorld world;
    GameObject& object = world.SpawnJson(R"({
        "Figure": { "recipe": "smith" }, "Animator": { "clips": "clips/unit.json" },
        "StateLoopSound": { "sounds": { "walk": "steps", "stunned": "whirl" } } })");
    Animator& animator = *object.Get<Animator>();
    const auto heard = [&] {
        std::string names;
        for (const auto& each : world.Root().GetAllInChildren<AudioSource>())
            if (each->IsPlaying()) names += each->clip + ' ';
        return names;
    };
    EXPECT_EQ(heard(), "");
    animator.SetBool("moving", true);
    animator.Play("hit");  // on top of it
    world.Run(0.5s);
    EXPECT_EQ(heard(), "steps ");
    const struct {
        float timeScale;
        // The cases share one world, so their order counts: half speed keeps a loop that is
        // already playing, but after the pause silence lasts until full speed is back.
        const char* heard;
    } cases[] = {{0.5f, "steps "}, {0, ""}, {0.5f, ""}, {1, "steps "}};
    for (const auto& each : cases) {
        Service<Clock>().isPaused = each.timeScale == 0;
        Service<Clock>().slowMotion = each.timeScale;
        world.Run(0.04s);
        EXPECT_EQ(heard(), each.heard) << each.timeScale;
    }
    // No frame runs between here and the checks, so both the new state and the deactivation have
    // to be heard at once.
    animator.Play("stunned");
    EXPECT_EQ(heard(), "whirl ");
    object.SetActive(false);
    EXPECT_EQ(heard(), "");
}
