#include "game/progress/gathering.h"
#include "game/data/player/counter_store.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/item_ids.h"
#include "game/progress/prices.h"
#include "game/progress/reward_grant.h"

#include <algorithm>

static std::string KeyOf(int place) { return fmt::format("gather_{}", place); }

RegenResource& Gathering::TimeOf(const TimedSlotRecord& slot) {
    return RegenResourceRegistry::GetOrCreate({.id = KeyOf(slot.data->id),
                                               .max = 1,
                                               .intervalSeconds = 60.0 * slot.data->durationMinutes,
                                               .requiresTrustedClock = true});
}

// Time alone brings a hero back.
TimedSlotRecord* Gathering::Get(int place) {
    TimedSlotRecord* slot = TableRegistry<TimedSlotRecord>::Get(place);
    if (!slot || slot->state == TimedSlotRecord::Locked) return slot;
    const bool isBack = TimeOf(*slot).IsFull();
    using enum TimedSlotRecord::State;
    const int state = slot->collected ? Idle : isBack ? Ready : Running;
    if (std::exchange(slot->state, state) != state) slot->Save();
    return slot;
}

static int Count(auto&& condition) {
    return static_cast<int>(std::ranges::count_if(TableRegistry<TimedSlotRecord>::get_Records(), [&](const auto& each) {
        return condition(*Gathering::Get(each.second->data->id));
    }));
}

bool Gathering::IsOut(int hero) {
    return Count([hero](const TimedSlotRecord& slot) { return slot.assignedId == hero; }) > 0;
}

int Gathering::CountBack() {
    return Count([](const TimedSlotRecord& slot) { return slot.state == TimedSlotRecord::Ready; });
}

int Gathering::SendsLeft(int place) { return std::max(sendsADay - CounterStore::Get(KeyOf(place)), 0); }

bool Gathering::Send(int place, int hero) {
    TimedSlotRecord* slot = Get(place);
    if (!slot || slot->state != TimedSlotRecord::Idle || SendsLeft(place) == 0) return false;
    if (!GameDataManager::HasIdInList(hero) || IsOut(hero)) return false;
    TimeOf(*slot).Drain();  // before he is noted, or he would be back at once if the game ended here
    slot->state = TimedSlotRecord::Running;
    slot->assignedId = hero;
    slot->collected = 0;
    slot->Save();
    CounterStore::Add(KeyOf(place), 1);
    DayCounterKeys::Add(Counter::SlotsSent);
    return true;
}

static int Draw(const std::vector<int>& range) {
    return range.size() == 2 ? Service<Random>().Range(range[0], range[1]) : 0;
}

static Rewards BuildRewards(const TimedSlotRow& place) {
    Rewards finds;
    for (int left = Draw(place.dropCountRange); left > 0; --left)
        if (const auto* group = RandomUtil::WeightedChoice(place.dropGroups))
            finds.push_back(
                {{}, RewardKind::Equipment, EquipData::PickRandomEquipId(group->id, EquipData::TierRule::Player), 1});
    for (int left = Draw(place.equipTypeCountRange); left > 0; --left) {
        const int material = ItemIds::materials[Service<Random>().Range(0, std::ssize(ItemIds::materials))];
        finds.push_back(RewardEntry::Of(material, 1));
    }
    if (const int dice = Draw(place.item8Range); dice > 0) finds.push_back(RewardEntry::Of(ItemIds::Die, dice));
    if (const int coins = Draw(place.coinRange); coins > 0) finds.push_back(RewardEntry::Of(ItemIds::Coins, coins));
    return finds;
}

Rewards Gathering::Unpack(int place) {
    TimedSlotRecord* slot = Get(place);
    if (!slot || slot->state != TimedSlotRecord::Ready) return {};
    return TakeGift(BuildRewards(*slot->data), [slot] {
        slot->state = TimedSlotRecord::Idle;
        slot->assignedId = 0;
        slot->collected = 1;
        slot->Save();
        DayCounterKeys::Add(Counter::ChestsOpened);
    });
}

int Gathering::CallBackPrice(int place) {
    const TimedSlotRecord* slot = Get(place);
    if (!slot || slot->state != TimedSlotRecord::Running) return 0;
    return GetPrice(Prices::callBack, TimeOf(*slot).RemainingSeconds() / 60);
}

bool Gathering::CallBack(int place) {
    const TimedSlotRecord* slot = Get(place);
    if (!slot || slot->state != TimedSlotRecord::Running) return false;
    if (!GameDataManager::AddGems(-CallBackPrice(place), true)) return false;
    TimeOf(*slot).SkipTime(static_cast<float>(TimeOf(*slot).RemainingSeconds()) + 1);
    return true;
}
