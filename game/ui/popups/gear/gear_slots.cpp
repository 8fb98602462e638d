#include "game/ui/popups/gear/gear_slots.h"

#include <algorithm>

void PutIn(GearSlots& slots, const ListItemView& tile) {
    const auto free = std::ranges::find(slots, Ref<EquipItem>(), &ListItemView::piece);
    if (free != slots.end()) *free = ListItemView::Of(*tile.piece, ListItemView::Mode::Look);
}

int CountFilled(const GearSlots& slots) {
    return static_cast<int>(std::ranges::count_if(slots, [](const ListItemView& each) { return bool(each.piece); }));
}

bool Contains(const GearSlots& slots, const ListItemView& tile) {
    return std::ranges::find(slots, tile.piece, &ListItemView::piece) != slots.end();
}
