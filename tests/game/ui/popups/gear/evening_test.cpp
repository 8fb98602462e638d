#include "game/data/program/app_config.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/ui/panel_id.h"
#include "game/ui/popups/gear/equip_merge_panel.h"
#include "game/ui/popups/gear/equip_merge_view.h"
#include "game/ui/popups/gear/equip_select_panel.h"
#include "game/ui/popups/gear/equip_star_up_panel.h"
#include "game/ui/popups/gear/gear_actions.h"
#include "game/ui/popups/gear/gear_page.h"
#include "game/ui/popups/gear/level_panel.h"
#include "game/ui/popups/gear/list_panel.h"
#include "tests/game/ui/popups/gear/gear_world.h"

namespace {
// A player sits down with his finds. After each step the game ends, and nothing of it may be lost or there twice.
class GearEvening : public GearWorld {
protected:
    GearEvening() {
        GameDataManager::AddCoins(200'000, false);
        GameDataManager::AddGems(3000, false);
        for (const int item : ItemIds::materials) GameDataManager::AddItem(item, 500, false);
        GameDataManager::AddItem(ItemIds::Die, 10, false);
    }
    static EquipItem& Worn(EquipSlot slot) { return *EquipData::GetWorn(slot); }
    static int CountGear() { return static_cast<int>(Registry<EquipItem>::get_Records().Count()); }

    static std::string Possessions() {
        std::string all = fmt::format("{} coins, {} gems", GameDataManager::GetCoins(), GameDataManager::GetGems());
        for (int item = ItemIds::LampOil; item <= ItemIds::Lace; ++item)
            all += fmt::format(", {}", GameDataManager::GetItemCount(item));
        for (const auto& [id, each] : Registry<EquipItem>::get_Records()) {
            all +=
                fmt::format("\n{}: row {}, level {}, stars {}, value {}{}{}", id, each->data->id, each->level,
                            each->stars, each->value, each->locked ? ", locked" : "", each->equipped ? ", worn" : "");
            for (const EquipAffix& affix : each->affixes) all += fmt::format(", {}", affix.rowId);
        }
        return all;
    }
    void EndStep() {
        EXPECT_EQ(GameDataManager::GetCoins(),
                  DayCounterKeys::GetTotal(Counter::CoinsEarned) - DayCounterKeys::GetTotal(Counter::CoinsSpent));
        EXPECT_EQ(GameDataManager::GetGems(),
                  DayCounterKeys::GetTotal(Counter::GemsEarned) - DayCounterKeys::GetTotal(Counter::GemsSpent));
        const std::string before = Possessions();
        world.Run(0.02s);
        world.Restart();
        EXPECT_EQ(Possessions(), before);
    }

    // The steps.
    void WearAndCompare();
    void Raise();
    void MergeByHand();
    void MergeTheOthers();
    void TakeApart();
    void AddAStar();
    void RaiseATier();
};
}

void GearEvening::WearAndCompare() {
    Find(EquipSlot::Ring, 1);
    Find(EquipSlot::Lantern, bestQuality);
    ::AutoEquip();
    Find(EquipSlot::Ring, 4);
    ListPanel::Open(EquipSlot::Ring);
    world.Run(0.5s);
    auto& list = world.The<ListPanel>();
    Tap(list.gameObject, "Sheet/Pieces/Items/1");
    EXPECT_NE(list.worn.quality, list.chosen.quality);
    Tap(list.gameObject, "Sheet/Wear");
    EXPECT_EQ(Worn(EquipSlot::Ring).data->quality, 4);
    EndStep();
}

void GearEvening::Raise() {
    EquipItem& lantern = Worn(EquipSlot::Lantern);
    const std::int64_t coins = GameDataManager::GetCoins(), price = GetLevelPrice(lantern).coins;
    OpenGear(lantern);
    world.Run(0.5s);
    Tap(Detail().gameObject, "Content/Raise/Up");
    EXPECT_EQ(lantern.level, 2);
    EXPECT_EQ(GameDataManager::GetCoins(), coins - price);
    Tap(Detail().gameObject, "Content/Lines/1/Roll");
    EXPECT_EQ(GameDataManager::GetItemCount(ItemIds::Die), 9);
    Tap(Detail().gameObject, "Content/Head/Lock");
    EXPECT_TRUE(lantern.locked);
    EndStep();
}

void GearEvening::MergeByHand() {
    Find(EquipSlot::Coat, 2);
    EquipItem& higher = Find(EquipSlot::Coat, 2);
    while (higher.level < 4) BuyLevel(higher);
    EquipItem& chosen = Find(EquipSlot::Coat, 2);
    BuyLevel(chosen);
    const int gear = CountGear();
    GameObject& object = Open("Merge");
    auto& view = *object.Get<EquipMergeView>();
    EXPECT_TRUE(view.canMergeAll);
    const auto coat = std::ranges::find(view.pieces, Ref(chosen), &ListItemView::piece);
    Tap(object, "Bag/Pieces/Items", coat - view.pieces.begin());
    Tap(Detail().gameObject, "Content/Actions/1");  // Put it in
    Tap(object, "Controls/Some/Fill");
    EXPECT_EQ(view.filled, 3);
    Tap(object, "Slots/2");  // and out again
    EXPECT_EQ(view.filled, 2);
    Tap(object, "Controls/Some/Fill");
    Tap(object, "Controls/Merge");  // the higher one would go, so he is asked
    TapTwice(PanelManager::Top()->gameObject, "Content/Buttons/Ok");
    world.Run(2.5s);
    EXPECT_EQ(CountGear(), gear - 2);
    EXPECT_EQ(view.filled, 0);
    EXPECT_EQ(Detail().tile.quality, 3);
    EXPECT_EQ(Detail().level, 2);  // what he chose first lives on
    EndStep();
}

void GearEvening::MergeTheOthers() {
    for (int i = 0; i < 7; ++i) Find(EquipSlot::Boots, 1);
    for (int i = 0; i < 3; ++i) Find(EquipSlot::Shield, 2);
    const int gear = CountGear();
    GameObject& object = Open("Merge");
    Tap(object, "Controls/None/All");
    GameObject& all = *object.Find("MergeAll");
    EXPECT_TRUE(GearPage::CloseView());  // as a key does: one after the other
    EXPECT_FALSE(all.IsActiveSelf());
    EXPECT_TRUE(object.IsActive());
    Tap(object, "Controls/None/All");
    auto& panel = *all.Get<EquipMergePanel>();
    EXPECT_EQ(panel.ticked, 3);
    Tap(all, "Content/Sets/Items/0");
    EXPECT_EQ(panel.ticked, 2);
    TapTwice(all, "Content/Merge");
    EXPECT_EQ(CountGear(), gear - 4);
    world.Run(1s);
    ASSERT_EQ(panel.results.size(), 2);
    const auto kind = [](const GearTile& tile) { return tile.picture.substr(0, tile.picture.find('_')); };
    for (const MergeResultItem& each : panel.results) {
        EXPECT_EQ(each.merged.quality, each.kept.quality + 1);
        EXPECT_EQ(kind(each.merged), kind(each.kept));
    }
    Tap(all, "Content/Ok");
    EXPECT_FALSE(all.IsActive());
    EndStep();
}

void GearEvening::TakeApart() {
    GameObject& object = Open("TakeApart");
    auto& view = *object.Get<EquipSelectPanel>();
    Tap(object, "Buttons/More");
    const int gear = CountGear(), chosen = view.chosen;
    EXPECT_EQ(chosen, std::ranges::count(view.pieces, 1, &ListItemView::quality));
    const std::int64_t coins = GameDataManager::GetCoins();
    TapTwice(object, "Buttons/Confirm");
    EXPECT_EQ(CountGear(), gear - chosen);
    EXPECT_GE(GameDataManager::GetCoins(), coins + 20 * chosen);
    EXPECT_LE(GameDataManager::GetCoins(), coins + 40 * chosen);
    world.Run(1.5s);
    EXPECT_TRUE(PanelManager::Top());
    EndStep();
}

void GearEvening::AddAStar() {
    Find(EquipSlot::Lantern, bestQuality);
    const std::int64_t coins = GameDataManager::GetCoins();
    EquipItem& lantern = Worn(EquipSlot::Lantern);
    OpenGear(lantern);
    world.Run(0.5s);
    Tap(Detail().gameObject, "Content/Actions/Star");
    auto& panel = world.The<EquipStarUpPanel>();
    EXPECT_FALSE(panel.isFull);
    Tap(panel.gameObject, "Content/Pieces/Items/0");
    TapTwice(panel.gameObject, "Content/Add");
    EXPECT_EQ(lantern.stars, 1);
    EXPECT_EQ(GameDataManager::GetCoins(), coins - EquipData::GetStarRow(0)->coins);
    world.Run(1.5s);
    EXPECT_EQ(Detail().tile.stars, 1);
    EXPECT_EQ(panel.tile.stars, 1);  // and it offers the next one
    EndStep();
}

void GearEvening::RaiseATier() {
    PanelManager::PushPanel(PanelId::TierUp);
    world.Run(0.5s);
    auto& panel = world.The<LevelPanel>();
    Tap(panel.gameObject, "Content/Pieces/Items/0");
    EXPECT_EQ(panel.price.count, 2400);  // it has a star
    Tap(panel.gameObject, "Content/Raise");
    AppConfigJson& settings = Service<AppConfigJson>();
    const auto usual = std::exchange(settings.root, JsonUtil::Parse(R"({"settings": {"tierPrice": "9|9"}})"));
    Tap(PanelManager::Top()->gameObject, "Content/Buttons/Ok");
    EXPECT_EQ(GameDataManager::GetGems(), 3000) << "he is asked again when the price changes meanwhile";
    settings.root = usual;
    Tap(PanelManager::Top()->gameObject, "Content/Buttons/Ok");
    Tap(PanelManager::Top()->gameObject, "Content/Buttons/Ok");
    EXPECT_EQ(Worn(EquipSlot::Lantern).data->tierLevel, 10);
    EXPECT_EQ(GameDataManager::GetGems(), 600);
    world.Run(1s);
    EXPECT_EQ(Detail().tile.tier, "••");
    EndStep();
}

TEST_F(GearEvening, AddsUpAfterEachStep) {
    WearAndCompare();
    Raise();
    MergeByHand();
    MergeTheOthers();
    TakeApart();
    AddAStar();
    RaiseATier();
}

TEST(TierUp, SaysWhyNothingCanRise) {
    TestWorld world("scenes/gallery.json");
    const auto why = [&] {
        world.Run(0.2s);
        const BasePanel& panel = PanelManager::PushPanel(PanelId::TierUp);
        world.Run(0.2s);
        BasePanel::CloseTop();
        return panel.content->Find("None")->Get<Text>()->text;
    };
    EXPECT_TRUE(why().starts_with("No royal gear yet."));
    EquipData::AddItemsFromSpecs({{static_cast<int>(EquipSlot::Ring), bestQuality, topTierLevel}});
    EXPECT_EQ(why(), "All your royal gear is of the highest tier.");
}
