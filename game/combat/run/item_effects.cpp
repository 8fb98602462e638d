/*
 * Keeps the list of gains and the sums for each id in step: Book adds to both, Unbook takes from
 * both. Remove then rebuilds the bonuses before it tells listeners, so they read new numbers.
 */
#include "game/combat/run/item_effects.h"
#include "game/combat/units/names.h"
#include "game/data/tables/random_util.h"
#include "game/framework/event_bus.h"

#include <algorithm>

// What is owned. What it does stands in hero/gained_effects.cpp.

void ItemEffects::Book(int id, float amount) {
    ownedIds.push_back(id);
    OwnedItem& owned = counts[id];
    ++owned.count;
    // Cut to a whole number at each gain: 2.7 adds 2 here and 2.7 below.
    owned.amount += static_cast<int>(amount);
    owned.floatAmount += amount;
}

void ItemEffects::Unbook(int id) {
    OwnedItem* owned = counts.Find(id);
    if (!owned) return;
    ownedIds.erase(std::ranges::find(ownedIds, id));
    // An average share goes. 7 from three copies falls to 5, 3 and then exactly 0.
    owned->amount -= owned->amount / owned->count;
    owned->floatAmount -= owned->floatAmount / owned->count;
    if (--owned->count == 0) counts.Remove(id);
}

void ItemEffects::Remove(int id) {
    get_Instance().Unbook(id);
    Rebuild();
    EventBus::Send(Events::itemChanged, id);
}

std::vector<int> ItemEffects::RemoveRandom(int count) {
    const std::vector<int> removed = RandomUtil::TakeSome(get_Instance().ownedIds, count);
    for (const int id : removed) Remove(id);
    return removed;
}

std::vector<int> ItemEffects::ListedIds() const {
    std::vector<int> listed;
    for (const int id : ownedIds) {
        const AbilityRow* row = DataTable<AbilityRow>::Get(id);
        if (!row || row->kind == AbilityRow::RoomReward) continue;
        // A step's predecessor has the id just below.
        if (row->step > 1) std::erase(listed, id - 1);
        listed.push_back(id);
    }
    return listed;
}
