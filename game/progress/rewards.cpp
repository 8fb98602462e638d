#include "game/progress/rewards.h"
#include "engine/base/log.h"
#include "engine/base/type.h"
#include "game/progress/gear/equip_item.h"

#include <fmt/format.h>

RewardEntry RewardEntry::Of(int item, int count) {
    if (item == ItemIds::Coins) return {{}, RewardKind::Coins, 0, count};
    if (item == ItemIds::Gems) return {{}, RewardKind::Gems, 0, count};
    return {{}, RewardKind::Item, item, count};
}

// Tables from before the names numbered the items of rewards in their own way.
static ItemIds::Item ItemWithOldNumber(std::size_t number) {
    using namespace ItemIds;
    static constexpr Item items[] = {None, LampOil, Thread, Bead, Felt, Wick, Ticket, Energy, Die, Plank, Lace, Meeple};
    if (number == AnyMaterial) return AnyMaterial;
    return number < std::size(items) ? items[number] : None;
}

int ChestOf(const Value& id) {
    const int chest = id.As<int>();
    if (chest < 1 || chest > 4) ThrowBadData("there is no such chest");  // newer programs may have more
    return chest;
}

static int IdOf(const WrittenReward& reward) {
    const Value id = reward.id;
    const bool isNumber = reward.id.find_first_not_of("0123456789") == std::string::npos;
    switch (reward.kind) {
        case RewardKind::None:
        case RewardKind::Coins:
        case RewardKind::Gems: return 0;
        case RewardKind::Item: return isNumber ? ItemWithOldNumber(id.As<std::size_t>()) : id.As<ItemIds::Item>();
        case RewardKind::Chest: return ChestOf(id);
        default: return id.As<int>();
    }
}

void Read(const Value& from, RewardEntry& to, const Place& at) {
    WrittenReward written;
    Read(from, written, at);
    to = {};
    try {
        const int id = IdOf(written);
        to = written.kind == RewardKind::Item ? RewardEntry::Of(id, written.count)
                                              : RewardEntry{{}, written.kind, id, written.count};
        to.weight = written.weight;
        if (EquipItem* piece = Registry<EquipItem>::Get(written.piece)) to.piece = *piece;
    } catch (const std::exception& error) {  // so it gives nothing, and the others of its list keep their places
        Log(fmt::format("{}.id: {}", at.Text(), error.what()));
    }
}

void Write(Json& to, const RewardEntry& from) {
    const bool isItem = from.kind == RewardKind::Item;
    const std::string id(isItem ? MemberName(ItemIds::Item(from.id)) : std::to_string(from.id));
    Write(to, WrittenReward{{from.weight}, {from.piece ? from.piece->id : 0}, from.kind, id, from.count});
}
