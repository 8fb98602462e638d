/*
 * Taps two buttons on one canvas to learn which presses a guide mask lets through. Each test
 * queues a step, gives the mask time to show, and reads the names that the buttons wrote into one
 * string. A name that is lacking tells of a press that the mask or the button itself held back.
 */
#include "game/ui/widgets/guide_mask.h"
#include "engine/base/clock.h"
#include "engine/system/input.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "tests/test_world.h"

namespace {
class GuideMaskTest : public testing::Test {
protected:
    // Which button hears a finger that presses both.
    std::string Tap() {
        // The canvas has its middle at 360, 640, so Heroes at -180, -340 is pressed at 180, 300
        // and Tasks at 540, 300.
        heard.clear();
        world.Play("tap 180 300; tap 540 300; run 0.02");
        return heard;
    }
    void Queue(const char* step) {
        mask.Queue(step, true);
        mask.ShowNextDelayed();
        world.Run(0.6s);
    }

    // The order of these fields matters: the mask is looked up in the canvas, and the canvas is
    // made by the world.
    TestWorld world;
    GameObject& canvas = world.SpawnJson(R"({ "Canvas": {}, "children": {
        "Heroes": { "from": "prefabs/ui/button.json", "position": [-180, -340, 0] },
        "Tasks": { "from": "prefabs/ui/button.json", "position": [180, -340, 0] },
        "Mask": { "from": "prefabs/ui/guide_mask.json",
                  "GuideMask": { "targets": { "guide_heroes": "../Heroes", "guide_tasks": "../Tasks" } } } } })");
    GuideMask& mask = *canvas.GetInChildren<GuideMask>();
    std::string heard;

    void SetUp() override {
        for (const char* name : {"Heroes", "Tasks"})
            canvas.Find(name)->Get<Button>()->onClick.Add({}, [=, this] { heard += name; });
    }
};
}

TEST_F(GuideMaskTest, OnlyTheTargetCanBePressedAndEndsTheStep) {
    mask.ShowNextDelayed();
    world.Run(0.5s);
    EXPECT_FALSE(mask.gameObject.IsActive());  // nothing to show

    Service<Clock>().isPaused = true;  // a panel is open
    Queue("guide_tasks");
    EXPECT_TRUE(mask.hand->IsActive());
    EXPECT_FALSE(GuideMask::IsStepDone("guide_tasks"));
    // The tap on Heroes comes first and is held back; the one on Tasks then ends the step.
    EXPECT_EQ(Tap(), "Tasks");
    EXPECT_TRUE(GuideMask::IsStepDone("guide_tasks"));
    EXPECT_FALSE(mask.gameObject.IsActive());
    EXPECT_EQ(Tap(), "HeroesTasks");

    Queue("guide_tasks");  // once in a life
    EXPECT_FALSE(mask.gameObject.IsActive());
}

TEST_F(GuideMaskTest, HearsAClickWhereItWas) {  // the mouse has moved on within a long frame
    Queue("guide_tasks");
    // All three touches arrive before the next frame, so the press has to be judged by its own
    // place and not by the last one.
    for (const bool down : {true, false}) Service<Input>().Touch({540, 300}, down);
    Service<Input>().Touch({180, 900}, false);
    world.Run(0.02s);
    EXPECT_EQ(heard, "Tasks");
}

TEST_F(GuideMaskTest, GoesWithItsTarget) {
    Queue("guide_tasks");
    canvas.Find("Tasks")->SetActive(false);
    world.Run(0.02s);
    EXPECT_EQ(Tap(), "Heroes");
    Queue("guide_tasks");  // it is not there
    EXPECT_EQ(Tap(), "Heroes");
    canvas.Find("Tasks")->SetActive(true);
    Queue("guide_tasks");
    EXPECT_EQ(Tap(), "Tasks");
}

TEST_F(GuideMaskTest, PointsAtNothingBelowAPanel) {
    PanelManager::PushPanel(PanelId::Message);  // in the moment before it comes
    Queue("guide_tasks");
    EXPECT_FALSE(mask.gameObject.IsActive());
    PanelManager::PopPanel();
    Queue("guide_tasks");
    EXPECT_EQ(Tap(), "Tasks");
}

TEST_F(GuideMaskTest, ATargetThatCannotBePressedEndsNoStep) {
    Button& tasks = *canvas.Find("Tasks")->Get<Button>();
    tasks.interactable = false;
    Queue("guide_tasks");
    // The mask holds back Heroes, and Tasks takes no press. That tap still sends the mask away,
    // with the step left undone.
    EXPECT_EQ(Tap(), "");
    EXPECT_FALSE(GuideMask::IsStepDone("guide_tasks"));
    EXPECT_EQ(Tap(), "Heroes");  // the rest of the screen can be used
    tasks.interactable = true;
    Queue("guide_tasks");
    EXPECT_EQ(Tap(), "Tasks");
    EXPECT_TRUE(GuideMask::IsStepDone("guide_tasks"));
}
