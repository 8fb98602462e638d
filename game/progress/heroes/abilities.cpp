#include "game/progress/heroes/abilities.h"

bool AbilityRow::ParseField(const FieldDescriptor& field) {
    if (field.isRowEnd) value /= 1000, hpFactor /= 100;
    return false;
}

bool MarkAbilitiesSeen(int hero) {
    bool wasNew = false;
    for (const auto& [id, record] : TableRegistry<AbilityRecord>::get_Records()) {
        if (record->data->kind != hero || !record->unlocked || std::exchange(record->seen, true)) continue;
        record->Save();
        wasNew = true;
    }
    return wasNew;
}
