/*
 * Tries the small widgets one by one, each in a world of its own, by pressing, dragging or letting
 * time run and then reading positions, texts and counts. Where a widget moves by chance or by a
 * wave, the tests collect the least and the greatest value over many frames and compare these with
 * bounds. Nothing is shared between the tests.
 */
#include "game/ui/widgets/small_widgets.h"
#include "engine/base/clock.h"
#include "engine/scene/scene.h"
#include "game/ui/widgets/number_popup.h"
#include "game/ui/widgets/object_scatter.h"
#include "game/ui/widgets/repeat_button.h"
#include "tests/test_world.h"

#include <algorithm>

TEST(RepeatButton, GoesOnWhileItIsHeld) {
    TestWorld world;
    GameObject& object = world.SpawnJson(R"({ "from": "prefabs/ui/button.json", "RepeatButton": {} })");
    Button& button = *object.Get<Button>();
    RepeatButton& repeat = *object.Get<RepeatButton>();
    int count = 0;
    repeat.onRepeat.Add({}, [&] { ++count; });
    // Holding a button has to repeat even while the game's clock stands still.
    Service<Clock>().isPaused = true;  // on a panel
    // A hold of 0.55 seconds gives five repeats, about one each tenth, and 0.08 seconds is too
    // short for the first. The last case comes twice because a new press has to count again after
    // a repeat with once set.
    const struct {
        bool once;
        std::chrono::duration<double> held;
        int times;
    } cases[] = {{false, 0.08s, 0}, {false, 0.55s, 5}, {true, 0.55s, 1}, {true, 0.55s, 1}};
    for (const auto& each : cases) {
        count = 0;
        repeat.once = each.once;
        world.Press(button);
        world.Run(each.held);
        world.Release(button);
        // Time goes on after the release, so a repeat that didn't stop would show in the count.
        world.Run(0.3s);
        EXPECT_EQ(count, each.times);
    }
    world.Press(button);
    button.interactable = false;  // no coins are left
    world.Run(0.3s);
    // The count was not set back, so this 1 is still from the last case, and the press on the
    // disabled button added nothing.
    EXPECT_EQ(count, 1);
}

TEST(PullStretch, StretchesUpwardsAndSpringsBack) {
    TestWorld world;
    GameObject& canvas = world.SpawnJson(R"({ "Canvas": {}, "children": {
        "Pull": { "from": "prefabs/ui/gallery/pull.json" } } })");
    // A reference, so it follows the piece through the drags, while rest below is a copy of where
    // it began.
    const Vec3& place = canvas.Find("Pull/Piece")->transform.localPosition;
    const Vec3 rest = place;
    world.Play("press 360 640; drag 360 600 0.02");
    // The finger went 40 down, and a pull in that direction moves nothing.
    EXPECT_EQ(place, rest);
    world.Play("drag 360 660 0.02; drag 360 860 0.02; drag 360 900 0.02");  // too much after the second
    // The finger is now at 900, 260 above where it was pressed, and the piece follows by a third
    // of that.
    EXPECT_NEAR(place.y, rest.y + 260 / 3.0f, 0.01f);
    world.Play("release");
    EXPECT_EQ(place, rest);
}

TEST(SliderStep, AddsWholeSteps) {
    TestWorld world;
    GameObject& object = world.SpawnJson(R"({ "from": "prefabs/ui/slider.json", "Slider": { "max": 10, "value": 4 },
        "SliderStep": { "slider": "" } })");
    // The value carries over from case to case. 7 / 2 is cut to 3, so 4 becomes 7; -5 / 3 is cut
    // to -1 and gives 6. Zero parts change nothing, and 100 stops at the maximum of 10.
    const struct {
        int amount, parts;
        float value;
    } cases[] = {{7, 2, 7}, {-5, 3, 6}, {3, 0, 6}, {100, 1, 10}};
    for (const auto& each : cases) {
        object.Get<SliderStep>()->Add(each.amount, each.parts);
        EXPECT_EQ(object.Get<Slider>()->value, each.value) << each.amount << '/' << each.parts;
    }
}

// Just the space between a number and its percent sign goes; those in "3 of 4" stay.
TEST(TextReplaceFilter, KeepsPercentSignsBesideTheirNumbers) {
    TestWorld world;
    Text& text = *world.SpawnJson(R"({ "Text": {}, "TextReplaceFilter": {} })").Get<Text>();
    text.text = "+8 % or 12 %, 3 of 4";
    world.Run(0.02s);
    EXPECT_EQ(text.text, "+8% or 12%, 3 of 4");
}

TEST(RandomSway, StaysNearItsPlace) {
    TestWorld world;
    // Turned by 90 degrees, its own x axis points along the parent's y. The sway must show in y
    // alone, which proves that it follows the object's rotation.
    GameObject& object = world.SpawnJson(R"({ "rotation": [0, 0, 90], "RandomSway": { "amplitude": 10 } })");
    float least = 0, most = 0;
    for (int i = 0; i < 3000; ++i) {
        world.Run(0.02s);
        least = std::min(least, object.transform.localPosition.y);
        most = std::max(most, object.transform.localPosition.y);
        EXPECT_NEAR(object.transform.localPosition.x, 0, 0.01f);
    }
    // The sway is random, so the bounds are wide: over a minute it has to reach more than 3 to
    // both sides, but less than 30.
    EXPECT_TRUE(least < -3 && least > -30 && most > 3 && most < 30) << least << ' ' << most;
}

TEST(Oscillator, DriftsToAndFro) {
    TestWorld world;
    // Gives the lowest and highest y over six seconds. Without Reset the mover stays between -4.5
    // and 0; with it the same width lies evenly about the start.
    const auto span = [&](bool centred) {
        Oscillator& mover = *world.SpawnJson(R"({ "rotation": [0, 0, 90], "Oscillator": {} })").Get<Oscillator>();
        if (centred) mover.Reset();
        float least = 0, most = 0;
        for (int i = 0; i < 300; ++i) {
            world.Run(0.02s);
            least = std::min(least, mover.transform.localPosition.y);
            most = std::max(most, mover.transform.localPosition.y);
        }
        return Vec2(least, most);
    };
    const Vec2 usual = span(false), centred = span(true);
    EXPECT_NEAR(usual.x, -4.5f, 0.5f);
    EXPECT_NEAR(usual.y, 0, 0.5f);
    EXPECT_NEAR(centred.x, -2.25f, 0.5f);
    EXPECT_NEAR(centred.y, 2.25f, 0.5f);
}

TEST(BackgroundScroller, ComesBackAtTheOtherEnd) {
    TestWorld world;
    for (const float speed : {500.0f, -500.0f}) {
        GameObject& upper = world.SpawnJson(R"({ "position": [0, 1560, 0], "BackgroundScroller": {} })");
        GameObject& lower = world.SpawnJson(R"({ "BackgroundScroller": {} })");
        for (GameObject* each : {&upper, &lower}) each->Get<BackgroundScroller>()->speed = speed;
        for (int i = 0; i < 20; ++i) {
            // Each run covers 350, and twenty of them 7000, so both pieces wrap round several
            // times. What they overshoot has to be kept at each wrap, or the distance of 1560
            // between them would drift.
            world.Run(0.7s);
            const float a = upper.transform.localPosition.y, b = lower.transform.localPosition.y;
            EXPECT_NEAR(std::abs(a - b), 1560, 0.1f) << "there is a gap";
            EXPECT_LE(std::max(std::abs(a), std::abs(b)), 1560.1f);
        }
    }
}

TEST(NumberPopupPool, TakesTheFirstThatSleeps) {
    TestWorld world;
    GameObject& pool = world.SpawnJson(R"({ "NumberPopupPool": {}, "children": {
        "1": { "active": false, "Text": { "size": 40 }, "NumberPopup": {} },
        "2": { "active": false, "Text": { "size": 40 }, "NumberPopup": {} } } })");
    // Lists text, size and alpha of the popups that are awake; the sleeping ones are inactive and
    // left out.
    const auto shown = [&] {
        std::string all;
        for (const auto& each : pool.GetAllInChildren<Text>(false))
            all += fmt::format("{} {:.0f} {}, ", each->text, each->size, each->color.alpha);
        return all;
    };
    const auto show = [&](int value) {
        pool.Get<NumberPopupPool>()->Show(value);
        return shown();
    };
    EXPECT_EQ(show(5), "5 40 255, ");
    // The first popup has shrunk to 28 and faded to 125 but is still busy, so 6 goes to the
    // second.
    world.Run(1.26s);
    EXPECT_EQ(show(6), "5 28 125, 6 40 255, ");
    EXPECT_EQ(show(7), "7 40 255, 6 40 255, ") << "all were busy, so the first starts again";
    world.Run(2.1s);
    EXPECT_EQ(shown(), "");
}

TEST(PrefabHolder, KeepsOneObject) {
    TestWorld world;
    GameObject& stand = world.SpawnJson(R"({ "PrefabHolder": {}, "children": { "Label": {} } })");
    PrefabHolder& holder = *stand.Get<PrefabHolder>();
    holder.SetActive(true);  // nothing there yet
    holder.SpawnUnderSelf("prefabs/ui/gallery/pine.json");
    GameObject& figure = holder.SpawnUnderSelf("prefabs/ui/gallery/stump.json");
    // The pine made way for the stump, so the label and one figure are left. The figure comes
    // before the label.
    world.Run(0.02s);
    EXPECT_EQ(stand.Children().size(), 2u);
    EXPECT_EQ(figure.SiblingIndex(), 0u);
    EXPECT_EQ(figure.transform.localPosition, Vec3(0, 1, 0));
    holder.SetActive(false);
    EXPECT_FALSE(figure.IsActive());
    holder.DestroyAttached();
    world.Run(0.02s);
    EXPECT_EQ(stand.Children().size(), 1u);
}

TEST(ObjectScatter, CountsWhatIsInView) {
    TestWorld world;
    world.SpawnJson(R"({ "rotation": [58.7, 0, 0], "Camera": {} })");
    const ObjectScatter& scatter = *world.Spawn("prefabs/ui/gallery/scatter.json").Get<ObjectScatter>();
    world.Run(0.04s);
    const auto& all = scatter.GetSpawned();
    EXPECT_EQ(all.size(), 200u);
    EXPECT_EQ(std::ranges::count(all, "pine", [](const auto& each) { return each->name; }), 100);
    // The camera sees a part of the 200 objects, so neither none nor all of them may count.
    EXPECT_TRUE(scatter.inView > 5 && scatter.inView < 50) << scatter.inView;
}

TEST(DeveloperKeys, TiltAndStartAgain) {
    TestWorld world("scenes/gallery.json");
    // A Ref turns false once its object is gone, which shows below that the scene was really
    // loaded afresh.
    const Ref<GameObject> keys = world.Spawn("prefabs/ui/gallery/keys.json");
    world.Play("key A");
    EXPECT_NEAR(ToEuler(keys->Find("Piece")->transform.Rotation()).z, 30, 0.01f);
    world.Play("panel Loading; run 1; key R; run 0.04");  // nothing else closes that panel
    EXPECT_FALSE(keys);
    EXPECT_TRUE(Scene::Find("Chests"));
}
