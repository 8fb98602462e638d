/*
 * Taps on the links of a text and checks that each one is told apart, also where a link breaks
 * over two lines. The text tells the pressed link's id to the animator above it as a trigger. The
 * state that the animator then takes is the answer of a tap.
 */
#include "game/ui/widgets/text_lines.h"
#include "engine/motion/animator.h"
#include "tests/test_world.h"

TEST(LinkText, TellsWhichLinkWasPressed) {
    TestWorld world;
    GameObject& canvas = world.SpawnJson(R"({ "Canvas": {}, "children": {
        "Spin": { "Animator": { "clips": "clips/attention.json" }, "children": {
            "Text": { "RectTransform": { "sizeDelta": [200, 300] },
                      "Text": { "text": "The <link=wobble>terms</link> of use, and <link=spin>how we keep what we know of you</link>." },
                      "LinkText": { "onLink": "SetTrigger" } } } } } })");
    const auto links = canvas.GetInChildren<LinkText>()->Links();
    ASSERT_EQ(links.size(), 2u);
    EXPECT_EQ(links[0].boxes.size(), 1u);
    EXPECT_GT(links[1].boxes.size(), 1u);  // it goes on in the next line

    const Animator& animator = *canvas.GetInChildren<Animator>();
    // The boxes are measured from the middle of the canvas, so 360, 640 is added to reach the
    // screen.
    const auto tap = [&](Vec2 place) {
        world.Play(fmt::format("tap {} {}; run 0.04", 360 + place.x, 640 + place.y));
        return animator.State();
    };
    EXPECT_EQ(tap({0, -140}), "");  // nothing there
    // The lowest corner of the last box and the highest of the first one: the very edge still
    // belongs to the link.
    EXPECT_EQ(tap(links[1].boxes.back().min), "spin");
    EXPECT_EQ(tap(links[0].boxes[0].max), "wobble");
}
