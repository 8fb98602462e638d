#include "game/ui/popups/gear/gear_tile.h"
#include "game/data/tables/localization.h"
#include "game/ui/names.h"
#include "game/ui/popups/gear/names.h"

static GearTile Tile(RewardCell look, EquipItem& piece) {
    look.label = Localization::Fill(Texts::level, piece.level);
    return {std::move(look), piece, piece.stars, piece.equipped, piece.locked};
}

GearTile TileOf(EquipItem& piece) { return Tile(GearPicture(*piece.data), piece); }

GearTile CardOf(EquipItem& piece, bool withGain) {
    GearTile card = Tile(GearCell(*piece.data, 1, &piece), piece);
    const std::string quality = Localization::Get(fmt::format("gear_quality_{}", piece.data->quality));
    card.about = Localization::Fill(Texts::qualityAndTier, quality, std::max(piece.data->tierLevel, 1));
    if (withGain) card.stats = GearLines(piece, true);
    return card;
}

ListItemView ListItemView::Of(EquipItem& piece, Mode mode, bool clickable) {
    ListItemView view{TileOf(piece), mode, clickable};
    view.SetSelected(false);
    return view;
}

void ListItemView::SetSelected(bool on) {
    isSelected = on;
    const bool isFree = clickable && !(mode == Mode::Wear && isWorn);
    hasCheck = isSelected && mode != Mode::Look;
    canPress = mode == Mode::Look || mode == Mode::Salvage || (isFree && !isSelected);
    isPale = !canPress && !isSelected;
}

std::vector<ListItemView> ListViews(const EquipData::Items& pieces, ListItemView::Mode mode) {
    std::vector<ListItemView> views;
    for (const auto& each : pieces) views.push_back(ListItemView::Of(*each, mode));
    return views;
}

bool ListItemView::IsWornOrRaised() const {
    return piece->equipped || piece->level > 1 || piece->stars > 0 || piece->rerollCount > 0;
}
