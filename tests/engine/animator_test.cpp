/*
 * Plays clips from JSON on a small unit and checks fields, parts and events against the clock. The
 * fixture registers a base set of clips and a second one built on it, then spawns a unit whose
 * Animator moves its Figure and the child Hat. Events reach the ValueBar on the parent, whose
 * extra adds up what they carry, so one number tells which have been called.
 */
#include "engine/motion/animator.h"
#include "engine/base/assets.h"
#include "engine/picture/picture.h"
#include "game/core/value_bar.h"
#include "tests/test_world.h"

namespace {
class AnimatorTest : public testing::Test {
protected:
    AnimatorTest() {
        world.SpawnJson("{}");
        Service<Assets>().Add("clips/base.json", R"({
            "idle": { "length": 1, "loop": true, "keys": { "Figure.lift": [[0, 0], [0.5, 1], [1, 0]] } },
            "walk": { "length": 0.2, "loop": true, "during": "moving", "keys": { "Hat/position": [[0, [0, 2, 0]]] } },
            "hit": { "length": 0.1, "layer": 1, "keys": { "Figure.flash": [[0, 1], [0.1, 0.5]] } }
        })");
        Service<Assets>().Add("clips/test.json", R"({
            "from": "clips/base.json",
            "idle": { "keys": { "Figure.lift": [[0, 0], [0.5, 2, "Linear"]] } },
            "attack1": {
                "length": 0.4, "speedBy": "attackSpeed", "then": "idle", "events": [[0.2, "AddExtra", 5], [0.4, "AddExtra", 1]],
                "keys": { "Figure.pose": [[0, "up"], [0.2, "down"]], "Figure.color": [[0, [0, 0, 0, 0]]] }
            }
        })");
        GameObject& unit = world.SpawnJson(R"({
            "ValueBar": { "maximum": 100 },
            "children": {
                "Body": { "Figure": { "pose": "still" }, "Animator": { "clips": "clips/test.json" } },
                "Body/Hat": {}
            }
        })");
        bar = unit.Get<ValueBar>();
        animator = unit.GetInChildren<Animator>();
        figure = unit.GetInChildren<Figure>();
    }

    TestWorld world;
    Ref<ValueBar> bar;
    Ref<Animator> animator;
    Ref<Figure> figure;
};
}

TEST_F(AnimatorTest, MovesFieldsAndPartsAndPutsThemBack) {
    const Transform& hat = animator->gameObject.Find("Hat")->transform;
    // The idle of test.json wins over the one it comes from: straight from 0 to 2 in 0.5 s makes 2
    // * 0.24 / 0.5 = 0.96.
    world.Run(0.24s);
    EXPECT_NEAR(figure->lift, 0.96f, 0.01f);
    animator->SetBool("moving", true);
    world.Run(0.02s);
    EXPECT_EQ(animator->State(), "walk");
    EXPECT_EQ(hat.localPosition.y, 2);
    // Walking doesn't move the lift, so it falls back to the value it had before idle.
    EXPECT_EQ(figure->lift, 0);
    animator->SetTrigger("attack1");
    world.Run(0.1s);
    EXPECT_EQ(hat.localPosition.y, 0);
    EXPECT_EQ(figure->pose, "up");
    EXPECT_EQ(figure->color.alpha, 0);
    world.Run(0.1s);
    EXPECT_EQ(figure->pose, "down");
    // 0.5 s after the trigger the attack of 0.4 s is over. It leads to idle, but moving is still
    // true, hence walk.
    world.Run(0.3s);
    EXPECT_EQ(animator->State(), "walk");
    EXPECT_EQ(figure->pose, "still");
    EXPECT_EQ(figure->color.alpha, 255);

    animator->Play("hit");  // on top of the other
    EXPECT_EQ(figure->flash, 1);
    EXPECT_EQ(animator->State(1), "hit");
    EXPECT_EQ(animator->State(), "walk");
    // The clip on layer 1 lasts 0.1 s and doesn't loop, so its layer is empty again.
    world.Run(0.12s);
    EXPECT_EQ(figure->flash, 0);
    EXPECT_EQ(animator->State(1), "");
}

TEST_F(AnimatorTest, CallsTheClipsEventsInTime) {
    // The clip adds 5 at 0.2 s and 1 at 0.4 s. At double attackSpeed they come after 0.1 and 0.2
    // s; at half speed the 5 comes only after 0.4 s. Share 0.6 starts 0.24 s into the clip, past
    // the 5, so just the 1 is left, 0.16 s later.
    const struct {
        const char* name;
        float attackSpeed, speed, fromShare;
        int sum[4];  // after each tenth of a second
    } cases[] = {
        {"as it is", 1, 1, 0, {0, 5, 5, 6}},
        {"faster by parameter", 2, 1, 0, {5, 6, 6, 6}},
        {"slowed down as a whole", 1, 0.5f, 0, {0, 0, 0, 5}},
        {"from its middle on", 1, 1, 0.6f, {0, 1, 1, 1}},
    };
    for (const auto& each : cases) {
        bar->extra = 0;
        animator->SetFloat("attackSpeed", each.attackSpeed);
        animator->speed = each.speed;
        animator->Play("attack1", each.fromShare);
        for (const int sum : each.sum) {
            world.Run(0.1s);
            EXPECT_EQ(bar->extra, sum) << each.name;
        }
    }
}

TEST_F(AnimatorTest, TellsAndTakesEvents) {
    EXPECT_EQ(animator->FindClip("attack1")->events.front().time, 0.2f);
    // Past the clip's end at 0.4 s, so it is refused.
    EXPECT_FALSE(animator->AddEvent("attack1", {0.5f, "AddExtra", 100}));
    EXPECT_TRUE(animator->AddEvent("attack1", {0.1f, "AddExtra", 100}));
    animator->Play("attack1");
    world.Run(0.1s);
    EXPECT_EQ(bar->extra, 100);
    animator->Play("sleep");
    EXPECT_EQ(world.Log(), "test/Body (Animator): clips/test.json has no state sleep\n");
}
