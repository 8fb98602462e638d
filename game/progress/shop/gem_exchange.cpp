#include "game/progress/shop/gem_exchange.h"
#include "game/data/player/counter_store.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/item_ids.h"
#include "game/progress/reward_grant.h"
#include "game/services/analytics.h"

#include <limits>

namespace {
struct GemsSpent {                                         // how often, of all time
    SavedDictionary<int, int> exchanges{"gem_exchanges"};  // by item
    SavedDictionary<int, int> refills{"energy_refills"};   // by kind
};
}

bool ExchangeGems(int offer) {
    const ExchangeRow* row = DataTable<ExchangeRow>::Get(offer);
    if (!row) return false;
    if (!BuyProduct({RewardEntry::Of(ItemIds::Gems, row->gems), {RewardEntry::Of(row->item, row->amount)}}))
        return false;
    auto& exchanges = OnDemand<GemsSpent>().exchanges;
    Analytics::LogEvent("gem_exchange", row->item, row->amount, GameDataManager::Count(exchanges, row->item));
    return true;
}

static std::string KeyOf(const RefillRow& refill) { return fmt::format("energy_refill_{}", refill.id); }

int GetRefillPrice(const RefillRow& refill) { return refill.gems + refill.moreGems * CounterStore::Get(KeyOf(refill)); }

int CountRefillsLeft(const RefillRow& refill) {
    return refill.perDay == 0 ? std::numeric_limits<int>::max() : refill.perDay - CounterStore::Get(KeyOf(refill));
}

bool RefillEnergy(const RefillRow& refill) {
    if (CountRefillsLeft(refill) <= 0 || !BuyProduct({RewardEntry::Of(ItemIds::Gems, GetRefillPrice(refill))}))
        return false;
    CounterStore::Add(KeyOf(refill), 1);
    GameDataManager::AddRegenResource(refill.energy, true);
    auto& refills = OnDemand<GemsSpent>().refills;
    Analytics::LogEvent("energy_refill", refill.id, GameDataManager::Count(refills, refill.id));
    return true;
}
