#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/framework/event_bus.h"

bool SkillRow::ParseField(const FieldDescriptor& field) {
    if (field.isRowEnd) factor /= 1000, stackFactor /= 1000, hpFactor /= 100;
    return false;
}

bool PlayerSkillSet::HasPositive(int id) {
    const int* count = get_Instance().skills.Find(id);
    return count && *count > 0;
}

bool PlayerSkillSet::Consume(int id, int amount) {
    int* count = get_Instance().skills.Find(id);
    if (!count || *count < amount) return false;
    *count -= amount;
    NotifyChanged(id);
    return true;
}

void PlayerSkillSet::NotifyChanged(int id) { EventBus::Send(Events::skillChanged, id); }
