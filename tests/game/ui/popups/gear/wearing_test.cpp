#include "engine/ui/controls.h"
#include "game/ui/popups/gear/gear_actions.h"
#include "game/ui/popups/gear/inventory_view.h"
#include "game/ui/popups/gear/list_panel.h"
#include "tests/game/ui/popups/gear/gear_world.h"

namespace {
class WearingTest : public GearWorld {
protected:
    Button& Slot(const char* name) { return *world.Root().FindBelow("Worn")->Find(name)->Get<Button>(); }
};
}

TEST_F(WearingTest, AnEmptySlotLeadsToWhatFits) {
    EquipItem& tin = Find(EquipSlot::Ring, 1);
    EquipItem& moth = Find(EquipSlot::Ring, 3);
    Find(EquipSlot::Coat, 5);
    Tap(Slot("Ring"));
    auto& list = world.The<ListPanel>();
    EXPECT_EQ(list.pieces.size(), 2);
    EXPECT_FALSE(list.hasWorn || list.hasChosen);
    Tap(list.gameObject, "Sheet/Pieces/Items", 1);
    EXPECT_EQ(list.chosen.name, "Tin ring I");
    EXPECT_TRUE(list.pieces[1].hasCheck);
    Tap(list.gameObject, "Sheet/Wear");
    EXPECT_EQ(EquipData::GetWorn(EquipSlot::Ring), &tin);
    EXPECT_EQ(Toasts(), fmt::format("Damage to walkers +{}; ", tin.value));
    EXPECT_FALSE(list.gameObject.IsActive());

    Tap(Slot("Ring"));
    Tap(Detail().gameObject, "Content/Actions", 1);  // Replace
    EXPECT_EQ(list.worn.name, "Tin ring I");
    EXPECT_TRUE(list.pieces[0].isPale);
    Tap(list.gameObject, "Sheet/Pieces/Items", 1);
    EXPECT_NE(list.chosen.stats[0].value.find(">+"), std::string::npos);  // it is better
    Tap(list.gameObject, "Sheet/Wear");
    EXPECT_EQ(EquipData::GetWorn(EquipSlot::Ring), &moth);
}

TEST_F(WearingTest, TheBagWearsAndTakesOff) {
    EquipItem& coat = Find(EquipSlot::Coat, 2);
    Tap(*world.Root().FindBelow("Buttons"), "Bag");
    auto& bag = world.The<InventoryView>();
    Tap(bag.gameObject, "Sheet/Pages/Items/Gear/Pieces/Items", 0);
    Tap(Detail().gameObject, "Content/Actions", 0);
    EXPECT_TRUE(coat.equipped);
    EXPECT_TRUE(bag.pieces[0].isWorn);
    EXPECT_FALSE(Detail().gameObject.IsActive());
    EXPECT_EQ(Toasts(), "You're wearing it now.; ");  // what has changed would lie across the bag
    Tap(bag.gameObject, "Sheet/Pages/Items/Gear/Pieces/Items", 0);
    Tap(Detail().gameObject, "Content/Actions", 0);
    EXPECT_FALSE(coat.equipped);
}

TEST_F(WearingTest, TheBagKnowsWhatIsLeftOfEachItem) {
    Tap(*world.Root().FindBelow("Buttons"), "Bag");
    auto& bag = world.The<InventoryView>();
    GameDataManager::AddItem(ItemIds::Die, 2, false);
    GameDataManager::AddItem(ItemIds::Felt, 5, false);
    bag.page = 1;
    world.Run(1s);
    ASSERT_EQ(bag.items.size(), 2);
    Tap(bag.gameObject, "Sheet/Pages/Items/Items/Cells/Items", 1);
    EXPECT_EQ(world.The<ItemDetailPanel>().cell.name, "Felt patch");
    BasePanel::CloseTop();
    GameDataManager::ConsumeItem(ItemIds::Die, 2);
    world.Run(0.02s);
    ASSERT_EQ(bag.items.size(), 1);
    EXPECT_EQ(bag.items[0].label, "5");
}

TEST_F(WearingTest, ASheetThatClosesWhileItOpensGoesDown) {
    Tap(*world.Root().FindBelow("Buttons"), "Bag");
    auto& bag = world.The<InventoryView>();
    bag.page = 1;
    world.Run(0.06s);
    bag.Close();
    world.Run(0.5s);
    EXPECT_FALSE(bag.gameObject.IsActive());
    Tap(*world.Root().FindBelow("Buttons"), "Bag");
    world.Run(1s);
    const auto view = bag.gameObject.Find("Sheet/Pages")->Get<ScrollView>();
    EXPECT_EQ(view->Offset().x, 720);

    GameObject& views = *bag.gameObject.Parent();
    views.SetActive(false);  // the player leaves the page
    views.SetActive(true);
    EXPECT_FALSE(bag.gameObject.IsActive());
}

TEST_F(WearingTest, AHeldButtonRaisesAsLongAsItCan) {
    EquipItem& lantern = Find(EquipSlot::Lantern, 1);
    GameDataManager::AddCoins(100'000, false);
    GameDataManager::AddItem(ItemIds::LampOil, 4, false);
    OpenGear(lantern);
    world.Run(0.5s);
    Button& up = *Detail().gameObject.Find("Content/Raise/Up")->Get<Button>();
    EXPECT_TRUE(Detail().canLevelUp);
    EXPECT_NE(Detail().tile.stats[0].value.find("+"), std::string::npos);
    Tap(up);
    EXPECT_EQ(Detail().level, 2);
    EXPECT_EQ(Toasts(), "One level up.; ");
    world.Press(up);
    world.Run(3s);
    world.Release(up);
    const int oil = GameDataManager::GetItemCount(ItemIds::LampOil);
    EXPECT_GT(lantern.level, 2);
    EXPECT_FALSE(Detail().canLevelUp);
    EXPECT_TRUE(Detail().material.isDear);
    world.Sounds();
    Tap(up);
    EXPECT_EQ(world.Sounds(), "error ");
    EXPECT_EQ(Toasts(), "Not enough: Lamp oil; ");
    EXPECT_TRUE(PanelManager::Top<EquipPanel>());
    EXPECT_EQ(GameDataManager::GetItemCount(ItemIds::LampOil), oil);
}

TEST_F(WearingTest, ADieRollsOneBonusAnew) {
    EquipItem& boots = Find(EquipSlot::Boots, 4);
    OpenGear(boots);
    GameDataManager::AddItem(ItemIds::Die, 1, false);
    world.Run(0.5s);
    const auto dice = Detail().content->Find("Lines");
    Tap(*dice->Find("2/Roll")->Get<Button>());
    EXPECT_EQ(boots.rerollCount, 1);
    EXPECT_EQ(GameDataManager::GetItemCount(ItemIds::Die), 0);
    Tap(*dice->Find("1/Roll")->Get<Button>());
    EXPECT_EQ(boots.rerollCount, 1);
    EXPECT_EQ(Toasts(), "No loaded die left; ");
}

TEST_F(WearingTest, ALockStaysOnThePiece) {
    EquipItem& charm = Find(EquipSlot::Charm, 2);
    OpenGear(charm);
    world.Run(0.5s);
    Tap(Detail().gameObject, "Content/Head/Lock");
    EXPECT_TRUE(charm.locked);
    EXPECT_FALSE(Detail().gameObject.IsActive());
    OpenGear(charm);
    world.Run(0.5s);
    EXPECT_EQ(Detail().content->Find("Head/Lock/Icon")->Get<Image>()->sprite, "icons/padlock");
}

TEST_F(WearingTest, WearBestSaysWhatItBrings) {
    Find(EquipSlot::Lantern, 1);
    Find(EquipSlot::Lantern, 3);
    Button& best = *world.Root().FindBelow("Best")->Get<Button>();
    Tap(best);
    EXPECT_EQ(EquipData::GetWorn(EquipSlot::Lantern)->data->quality, 3);
    EXPECT_EQ(Toasts().find("Attack +"), 0);
    Open("Merge").SetActive(false);
    EXPECT_EQ(Toasts(), "");  // none of it lies across what opens
    world.Run(3s);
    Tap(best);
    EXPECT_EQ(Toasts(), "You're wearing the best already.; ");
}

TEST_F(WearingTest, ChangesRiseOneBelowTheOther) {
    ShowStatChangeToasts({{EquipType::Attack, 5}, {EquipType::Health, 0}, {EquipType::ShotGuard, -3}});
    EXPECT_EQ(Toasts(), "Attack +5; Guard against shots −3; ");
    const auto texts = PanelManager::NoticeLayer().GetAllInChildren<Text>();
    EXPECT_GT(texts[0]->color.green, texts[0]->color.red);
    EXPECT_LT(texts[1]->color.green, texts[1]->color.red);
}
