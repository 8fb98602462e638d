#include "game/ui/popups/gear/gear_tile.h"
#include "tests/test_world.h"

TEST(ListItemView, ShowsWhatCanBePicked) {
    TestWorld world;
    EquipItem& piece = *EquipData::AddItemsFromSpecs({{1, 1, 0}})[0];
    using enum ListItemView::Mode;
    const struct {
        ListItemView::Mode mode;
        bool worn, clickable, selected;
        const char* seen;
    } cases[] = {
        {Wear, false, true, false, "can be pressed"},
        {Wear, false, true, true, "checked"},
        {Wear, true, true, false, "pale"},
        {Merge, true, true, false, "can be pressed"},
        {Merge, false, true, true, "checked"},
        {Merge, false, false, false, "pale"},
        {Look, true, true, true, "can be pressed"},
        {Salvage, false, true, true, "checked can be pressed"},
        {Feed, false, false, false, "pale"},
    };
    for (const auto& each : cases) {
        piece.equipped = each.worn;
        ListItemView view = ListItemView::Of(piece, each.mode, each.clickable);
        view.SetSelected(each.selected);
        std::string seen;
        if (view.isPale) seen += "pale";
        if (view.hasCheck) seen += "checked";
        if (view.canPress) seen += seen.empty() ? "can be pressed" : " can be pressed";
        EXPECT_EQ(seen, each.seen) << static_cast<int>(each.mode) << each.worn << each.clickable << each.selected;
    }
}
