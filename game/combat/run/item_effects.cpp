#include "game/combat/run/item_effects.h"

bool AbilityRow::ParseField(const FieldDescriptor& field) {
    if (field.isRowEnd) value /= 1000, hpFactor /= 100;
    return false;
}
