#include "engine/ui/controls.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gear/gear_actions.h"
#include "game/ui/popups/gifts/task_panel.h"
#include "game/ui/widgets/guide_mask.h"
#include "tests/test_world.h"

namespace {
// Fingers that are quicker than what they open.
class DoubleClickTest : public testing::Test {
protected:
    void Open(const std::string& scene) {
        SaveStore::Save("first_run_begun", true);  // else home leads into it
        for (const char* hint : {"first_gear", "first_task"}) GuideMask::SetStepDone(hint, true);
        Service<Scene>().Load(scene);
        world.Run(2s);
        while (PanelManager::PopPanel()) world.Run(2s);  // what home has to tell
        EquipData::AddItemsFromSpecs(std::vector<EquipSpec>(13, {static_cast<int>(EquipSlot::Ring), 2, 0}));
        GameDataManager::AddCoins(100'000, false);
        for (const int item : ItemIds::materials) GameDataManager::AddItem(item, 500, false);
        world.Run(0.1s);
    }
    // Taps there so many times. Returns what has heard it.
    std::string Tap(const std::string& path, int times, std::chrono::duration<double> pause) {
        const Vec2 place = world.Root().Find("Canvas/" + path)->Get<RectTransform>()->OnCanvas().Middle();
        std::string clicked;
        const int listener =
            Service<Pointer>().onClick.Add({}, [&](const Button& button) { clicked += button.gameObject.name + ' '; });
        for (; times > 0; --times) {
            world.Play(fmt::format("tap {} {}", place.x, place.y));
            world.Run(pause);
        }
        Service<Pointer>().onClick.Remove(listener);
        return clicked;
    }

    TestWorld world;
};
}

TEST_F(DoubleClickTest, HitsNothingThatLiesBelowOrOpensThere) {
    const auto openCard = [] { PanelManager::PushPanel(PanelId::MonthCard); };
    struct {
        const char* scene;
        std::vector<std::string> before;
        const char *place, *button;
        std::function<void()> open = [] {};
    } const cases[] = {
        {"scenes/gear.json", {"Buttons/Bag"}, "GearViews/Bag/Sheet/Pages/Items/Gear/Pieces/Items/", "12"},
        {"scenes/gear.json",
         {"Buttons/Merge", "GearViews/Merge/Bag/Pieces/Items/1", "Panels/gear_detail/Content/Actions/1"},
         "GearViews/Merge/Controls/Some/",
         "Fill"},
        {"scenes/home.json", {}, "Panels/month_card/Content/", "Close", openCard},
        {"scenes/home.json", {"Home/Pages/Items/Battle/Boards/Items/0/Hero"}, "HeroInfo/Card/", "Play"},
    };
    for (const auto& each : cases) {
        Open(each.scene);
        each.open();
        world.Run(0.6s);
        for (const std::string& button : each.before) Tap(button, 1, 0.6s);
        EXPECT_EQ(Tap(std::string(each.place) + each.button, 3, 0.2s), std::string(each.button) + ' ');
    }
}

TEST_F(DoubleClickTest, LosesNoQuickTapThatIsMeant) {
    Open("scenes/gear.json");
    EquipItem& ring = *EquipData::ListItems({})[0];
    OpenGear(ring);
    world.Run(1s);
    Tap("Panels/gear_detail/Content/Raise/Up", 8, 0.06s);
    EXPECT_EQ(ring.level, 9);
    Tap("Panels/gear_detail/Content/Corner/Close", 1, 0.2s);
    Tap("Buttons/Bag", 1, 0.2s);  // elsewhere
    EXPECT_EQ(Tap("GearViews/Bag/Sheet/Tabs/Items", 1, 0.2s), "Items ");
    EXPECT_EQ(Tap("GearViews/Bag/Sheet/Tabs/Gear", 1, 0.2s), "Gear ");

    auto& tasks = PanelManager::PushPanel<TaskPanel>(PanelId::Tasks);
    tasks.page = TaskPanel::Page::Achievements;
    tasks.category = 3;  // money: he has earned enough for several
    world.Run(1s);
    const std::string first = "Panels/tasks/Content/Achievements/List/Items/0/Claim";
    EXPECT_EQ(Tap(first, 3, 0.06s), "Claim Claim Claim ");  // the next one comes up at once
}
