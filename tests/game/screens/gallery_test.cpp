#include "game/screens/gallery.h"
#include "engine/ui/controls.h"
#include "game/progress/game_data_manager.h"
#include "game/ui/message_popup.h"
#include "game/ui/option_list_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/popups/run/level_jump_panel.h"
#include "tests/test_world.h"

TEST(Gallery, OpensEveryPanelOfTheTable) {
    TestWorld world("scenes/gallery.json");
    world.Run(0.1s);
    const auto list = OptionListPopup::get_Instance();
    const Ref<GameObject> cells = list->gameObject.Find("Items");
    const auto place =
        std::ranges::find(list->options, "Plain", &OptionListPopup::Option::text) - list->options.begin();
    world.Click(*cells->Find(std::to_string(place))->Get<Button>());
    EXPECT_EQ(world.Root().FindBelow("plain")->Get<BasePanel>()->panelKey, "PlainPanel");

    std::string chosen;
    list->Show({0, 0}, {300, 200}, {100, 64}, {"a", "b"});
    list->optionChosen.Clear();
    list->optionChosen.Add({}, [&](int index, const std::string& text) { chosen = text + std::to_string(index); });
    world.Run(0.1s);
    EXPECT_FALSE(cells->Find("2")->IsActive());
    world.Root();
    list->Choose(1);
    EXPECT_EQ(chosen, "b1");
}

TEST(Gallery, EveryCrossClosesItsPanel) {
    TestWorld world("scenes/gallery.json");
    int crosses = 0;
    for (const auto& [name, id] : TypeOf<PanelId>().members) {
        world.Run(0.1s);
        const BasePanel& panel = OpenExample(PanelId(id));
        world.Run(0.2s);
        const Ref<GameObject> cross = panel.gameObject.FindBelow("Close");
        if (cross && cross->IsActive()) {
            world.Click(*cross->Get<Button>());
            EXPECT_FALSE(PanelManager::Top()) << name;
            ++crosses;
        }
        PanelManager::PopAll();
    }
    EXPECT_GT(crosses, 15);
}

TEST(Gallery, AHiddenMessageComesBackUnlessItWasClosed) {
    TestWorld world("scenes/gallery.json");
    world.The<Gallery>().page = 1;
    world.Run(0.1s);
    for (const bool isClosed : {true, false}) {
        world.Click(*world.The<Gallery>().gameObject.Find("Small/Message/Ask")->Get<Button>());
        world.Run(0.5s);
        const Ref<MessagePopup> box = PanelManager::Top<MessagePopup>();
        world.Click(*box->okButton);
        EXPECT_FALSE(box->IsActive());
        EXPECT_FALSE(Service<Clock>().isPaused);
        if (isClosed) PanelManager::PopPanel();
        world.Run(1.5s);
        EXPECT_NE(box->IsActive(), isClosed);
    }
}

TEST(Gallery, AJumpThatNobodyCanMakeOnlyCloses) {
    TestWorld world("scenes/gallery.json");
    GameDataManager::AddGems(100, false);
    dynamic_cast<LevelJumpPanel&>(OpenExample(PanelId::LevelJump)).Choose(LevelJumpPanel::ForGems);
    EXPECT_FALSE(PanelManager::Top());
    EXPECT_EQ(GameDataManager::GetGems(), 100);
}
