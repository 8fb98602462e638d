#include "game/combat/run/player_skill_set.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/names.h"
#include "game/framework/event_bus.h"
#include "game/run/level_controller.h"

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

bool PlayerSkillSet::Add(int id) {
    PlayerSkillSet& owned = get_Instance();
    const SkillRow& row = DataTable<SkillRow>::Need(id);
    if (row.kind == SkillRow::Pact && HasPositive(Skills::curseBreaker)) return !Consume(Skills::curseBreaker);
    const LevelController& run = LevelController::get_Instance();
    if (!Has(id))
        owned.gainLevels[id] = std::max(run.level, run.pendingJumpLevel);  // he pays for the room behind a jump
    owned.skills[id] += row.kind == SkillRow::Timed ? row.duration : 1;
    ItemEffects::Rebuild();
    if (id == Skills::brokenJar) ItemEffects::RemoveRandom(1);
    for (const int ability : row.brings)
        if (!ItemEffects::HasItem(ability)) ItemEffects::Apply(ability);
    EventBus::Send(Events::skillGained, id);
    return true;
}

void PlayerSkillSet::Remove(int id) {
    get_Instance().skills.Remove(id);
    get_Instance().gainLevels.Remove(id);
    ItemEffects::Rebuild();
}

void PlayerSkillSet::TickTimedSkills() {
    std::vector<int> ended;
    for (auto& [id, roomsLeft] : get_Instance().skills)
        if (const SkillRow* row = DataTable<SkillRow>::Get(id))
            if (row->kind == SkillRow::Timed && --roomsLeft <= 0) ended.push_back(id);
    for (const int id : ended) Remove(id);
}
