#include "engine/ui/controls.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gather/slot_assign_panel.h"
#include "game/ui/popups/gather/timed_slots_panel.h"
#include "game/ui/popups/upgrades/upgrade_panel.h"
#include "game/ui/toast.h"
#include "tests/test_world.h"

#include <algorithm>

TEST(UpgradePanel, BuysAStepAndThenWaitsForTheNextLevel) {
    TestWorld world("prefabs/ui/upgrades/upgrade_panel.json");
    auto& panel = world.The<UpgradePanel>();
    const auto buy = panel.gameObject.Find("Buy")->Get<Button>();
    world.Run(0.04s);
    world.Click(*buy);
    world.Run(0.04s);
    EXPECT_EQ(world.The<Toast>().text->text, "Not enough coins");
    PanelManager::PopPanel();  // that offers some

    GameDataManager::AddCoins(500, false);
    world.Run(0.04s);
    world.Click(*buy);
    world.Click(*buy);
    EXPECT_EQ(GameDataManager::GetCoins(), 500 - DataTable<UpgradeStepRow>::Need(1).price);
    EXPECT_EQ(panel.slotViews[0].level, 0);  // the reel still makes a secret of it
    world.Run(3s);
    EXPECT_EQ(panel.slotViews[0].level, 1);
    EXPECT_EQ(panel.roller->name, "Health");
    EXPECT_FALSE(buy->gameObject.IsActive());
    EXPECT_EQ(panel.gameObject.Find("Wait/Value")->Get<Text>()->text, "Next one at rank 2");
    GameDataManager::get_Instance().playerLevel = {.level = 2};
    world.Run(0.04s);
    EXPECT_TRUE(buy->gameObject.IsActive());
}

TEST(GatherPanels, SendAndUnpack) {
    TestWorld world("scenes/gallery.json");
    ConfigTableLoader::CompleteLevel(1);
    auto& places = PanelManager::PushPanel<TimedSlotsPanel>(PanelId::Gatherers);
    places.OnAssign(0);
    auto& who = *PanelManager::Top<SlotAssignPanel>();
    who.Confirm();  // nobody is chosen
    EXPECT_TRUE(PanelManager::Top<SlotAssignPanel>());
    who.Choose(0);
    GameDataManager::AddGems(5000, false);
    const auto invited = std::ranges::find(who.cells, HeroId::Stargazer, &SlotAssignCell::hero) - who.cells.begin();
    who.Choose(static_cast<int>(invited));
    world.Run(0.5s);
    world.Click(*PanelManager::Top<MessagePopup>()->okButton);
    EXPECT_TRUE(who.cells[invited].canGo);
    EXPECT_EQ(who.chosen, 0) << "inviting somebody changes nothing";
    who.Confirm();
    world.Run(1s);
    EXPECT_EQ(places.slots[0].state, TimedSlotView::Running);
    EXPECT_EQ(places.slots[0].hero, HeroId::Lamplighter);
    const int before = places.slots[0].secondsLeft;
    world.Run(5s);  // on real time, though the panel stops the game
    EXPECT_EQ(places.slots[0].secondsLeft, before - 5);
}
