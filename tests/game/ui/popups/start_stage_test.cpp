#include "game/progress/run_start.h"
#include "game/screens/gallery.h"
#include "game/ui/panel_id.h"
#include "tests/test_world.h"

TEST(StartStagePanel, BeginsTheFirstRun) {
    TestWorld world("scenes/gallery.json");
    BasePanel& panel = OpenExample(PanelId::StartStage);
    world.Run(0.5s);
    EXPECT_FALSE(HasEverPlayed());
    world.Click(*panel.content->Find("Start")->Get<Button>());
    world.Run(1s);
    EXPECT_TRUE(HasEverPlayed());
    EXPECT_EQ(Service<Scene>().current, "scenes/run.json");
}
