#include "game/ui/panel_id.h"
#include "game/ui/popups/gear/equip_merge_panel.h"
#include "game/ui/popups/gear/equip_merge_view.h"
#include "game/ui/popups/gear/equip_select_panel.h"
#include "game/ui/popups/gear/equip_star_up_panel.h"
#include "tests/game/ui/popups/gear/gear_world.h"

namespace {
// What changes gear for good.
class ForgeTest : public GearWorld {
protected:
    static EquipItem& FindRaised(EquipSlot slot, int quality, int level) {
        EquipItem& piece = Find(slot, quality);
        piece.SetLevel(level);
        piece.Save();
        return piece;
    }
    static EquipData::Items FindCoats(const int (&dice)[3], const int (&levels)[3], int worn) {  // its index, or -1
        EquipData::Items coats;
        for (int i = 0; i < 3; ++i) {
            EquipItem& coat = FindRaised(EquipSlot::Coat, 1, levels[i]);
            coat.rerollCount = dice[i];
            if (i == worn) EquipData::Equip(coat, false);
            coats.push_back(coat);
        }
        return coats;
    }
    std::string Seen(const std::vector<ListItemView>& pieces) {  // the level of each, or what it is instead
        world.Run(0.02s);
        std::string seen;
        for (const ListItemView& each : pieces)
            seen += each.isPale ? "pale " : each.hasCheck ? "in " : fmt::format("{} ", each.piece->level);
        return seen;
    }
};
}

TEST_F(ForgeTest, OnlyEqualPiecesMerge) {
    for (const int level : {3, 1, 5, 2}) FindRaised(EquipSlot::Lantern, 1, level);
    Find(EquipSlot::Ring, 1);
    Find(EquipSlot::Boots, bestQuality);
    auto& view = *Open("Merge").Get<EquipMergeView>();
    EXPECT_EQ(Seen(view.pieces), "3 1 5 2 1 pale ");
    EXPECT_TRUE(view.canMergeAll);
    view.Select(2);
    EXPECT_EQ(Seen(view.pieces), "3 1 in 2 pale pale ");
    EXPECT_FALSE(view.canMergeAll);
    view.AutoFill();
    EXPECT_EQ(Seen(view.pieces), "pale in in in pale pale ");
    view.Deselect(1);
    EXPECT_EQ(Seen(view.pieces), "3 1 in in pale pale ");
    view.Deselect(0);
    EXPECT_EQ(Seen(view.pieces), "3 1 5 2 1 pale ");
}

TEST_F(ForgeTest, AMergeIsDoneBeforeItIsSeen) {
    for (int i = 0; i < 3; ++i) Find(EquipSlot::Coat, 1);
    GameObject& object = Open("Merge");
    auto& view = *object.Get<EquipMergeView>();
    view.Select(0);
    view.AutoFill();
    view.OnMergeClick();
    EXPECT_EQ(EquipData::ListItems({.quality = 2}).size(), 1);
    world.Run(0.5s);
    object.SetActive(false);
    world.Run(3s);
    EXPECT_FALSE(PanelManager::Top());
    object.SetActive(true);
    EXPECT_EQ(Seen(view.pieces), "1 ");
    EXPECT_EQ(view.filled, 0);
}

TEST_F(ForgeTest, AMergeAsksBeforeItTakesWhatCountsMore) {
    static constexpr struct {
        const char* what;
        int dice[3], levels[3], worn;
        bool asks, asksForAll;  // "Merge all" keeps the best one, by its dice first
    } cases[] = {
        {"equal", {0, 0, 0}, {1, 1, 1}, -1, false, false},
        {"the worn one stays", {0, 0, 0}, {9, 2, 1}, 0, false, false},
        {"the worn one goes", {0, 0, 0}, {1, 1, 1}, 2, true, false},
        {"a higher level goes", {0, 0, 0}, {1, 1, 2}, -1, true, false},
        {"dice go", {2, 0, 9}, {1, 1, 1}, -1, true, true},
        {"dice stay, and the worn one goes", {1, 0, 0}, {1, 1, 15}, 2, true, true},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        const EquipData::Items set = FindCoats(each.dice, each.levels, each.worn);
        GameObject& object = Open("Merge");
        auto& view = *object.Get<EquipMergeView>();
        view.Select(
            static_cast<int>(std::ranges::find(view.pieces, set[0], &ListItemView::piece) - view.pieces.begin()));
        view.AutoFill();
        if (each.asks) {
            view.OnMergeClick();
            EXPECT_EQ(EquipData::ListItems({}).size(), 3);
            ASSERT_TRUE(PanelManager::Top());
            BasePanel::CloseTop();
        }
        view.Reset();
        Tap(object, "Controls/None/All");
        auto& all = world.The<EquipMergePanel>();
        EXPECT_EQ(all.ticked, !each.asksForAll);
        if (each.asksForAll) all.OnToggle(0);
        all.MergeSelected();
        if (each.asksForAll) {
            EXPECT_EQ(EquipData::ListItems({}).size(), 3);
            Tap(PanelManager::Top()->gameObject, "Content/Buttons/Ok");
        }
        const EquipData::Items left = EquipData::ListItems({});
        ASSERT_EQ(left.size(), 1);
        EXPECT_EQ(left[0]->equipped, each.worn >= 0);
        world.Run(3s);
        PanelManager::PopAll();
        all.Close();
        object.SetActive(false);
        EquipData::RemoveItems(left);
        world.Run(1s);
    }
}

TEST_F(ForgeTest, WhatIsPreciousGoesOnlyAfterAQuestion) {
    EquipData::SetLocked(Find(EquipSlot::Boots, 1), true);
    for (const auto& [quality, level] : {std::pair(4, 1), std::pair(1, 2)}) {
        Find(EquipSlot::Coat, 1);
        FindRaised(EquipSlot::Ring, quality, level);
        GameObject& object = Open("TakeApart");
        auto& view = *object.Get<EquipSelectPanel>();
        ASSERT_EQ(view.pieces.size(), 2);
        EXPECT_FALSE(object.Find("Buttons/Confirm")->IsActive());
        for (const int piece : {0, 1}) Tap(object, "Bag/Pieces/Items", piece);
        EXPECT_EQ(view.chosen, 2);
        Tap(object, "Buttons/Confirm");
        Tap(PanelManager::Top()->gameObject, "Content/Buttons/Cancel");
        EXPECT_EQ(view.chosen, 2);
        Tap(object, "Buttons/Confirm");
        Tap(PanelManager::Top()->gameObject, "Content/Buttons/Ok");
        EXPECT_EQ(EquipData::ListItems({}).size(), 1);
        object.SetActive(false);
        world.Run(1s);
    }
}

TEST_F(ForgeTest, AStarNeedsCoinsAndAllItsPieces) {
    EquipItem& lantern = Find(EquipSlot::Lantern, bestQuality);
    lantern.stars = 4;
    for (const int level : {2, 3, 4}) FindRaised(EquipSlot::Lantern, bestQuality, level);
    auto& panel = PanelManager::PushPanel<EquipStarUpPanel>(PanelId::StarUp);
    panel.OnConfirmClick();  // nothing to raise
    panel.Show(lantern);
    EXPECT_EQ(Seen(panel.pieces), "2 3 4 ");
    panel.OnTileClicked(0);
    panel.OnTileClicked(1);
    EXPECT_EQ(Seen(panel.pieces), "in in pale ");
    panel.DeselectSlot(0);
    panel.OnTileClicked(2);
    EXPECT_EQ(panel.slots[0].piece->level, 4);
    EXPECT_EQ(Seen(panel.pieces), "pale in in ");
    panel.OnConfirmClick();
    EXPECT_EQ(lantern.stars, 4);
    EXPECT_EQ(Seen(panel.pieces), "pale in in ");
    PanelManager::PopPanel();  // what he could do about it
    GameDataManager::AddCoins(20'000, false);
    world.Run(0.5s);
    for (const char* answer : {"Cancel", "Ok"}) {  // some are raised
        EXPECT_EQ(lantern.stars, 4);
        Tap(panel.gameObject, "Content/Add");
        Tap(PanelManager::Top()->gameObject, fmt::format("Content/Buttons/{}", answer));
    }
    EXPECT_EQ(lantern.stars, 5);
    world.Run(2s);
    EXPECT_EQ(EquipData::ListItems({}).size(), 2);
    EXPECT_EQ(panel.slots.size(), 2);
}
