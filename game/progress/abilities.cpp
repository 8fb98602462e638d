#include "game/progress/abilities.h"

bool AbilityRow::ParseField(const FieldDescriptor& field) {
    if (field.isRowEnd) value /= 1000, hpFactor /= 100;
    return false;
}
