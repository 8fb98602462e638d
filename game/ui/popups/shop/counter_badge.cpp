#include "game/ui/popups/shop/counter_badge.h"
#include "game/framework/trusted_clock.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/shop/gem_exchange.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/shop/shortage.h"

void CounterBadge::Refresh() {
    isOffline = !TrustedClock::IsSynced();
    options.clear();
    for (const auto& [id, row] : DataTable<RefillRow>::get_Rows()) {
        const bool isVideo = !row.videoOffer.empty();
        const int left = CountRefillsLeft(row);
        const int gems = isVideo ? RewardVideoOffer::GetCost(row.videoOffer) : GetRefillPrice(row);
        if (left > 0 && !(isVideo && isOffline))
            options.push_back(
                {.refill = id,
                 .energy = row.energy,
                 .pay = isVideo ? RewardVideoOffer::HowToPay(row.videoOffer) : RewardVideoOffer::Pay::Gems,
                 .left = isVideo ? left : 0,
                 .price = Price::Of(ItemIds::Gems, gems)});
    }
    RegenResource& resource = GameDataManager::GetEnergy();
    energy = resource.get_Value();
    mostEnergy = resource.get_Max();
}

void CounterBadge::Take(int option) {
    const CounterOptionView chosen = options.at(option);
    const RefillRow& refill = DataTable<RefillRow>::Need(chosen.refill);
    const auto take = [&refill] {
        if (RefillEnergy(refill) && PanelManager::Top<CounterBadge>()) CloseTop();  // he may have closed it already
    };
    if (!refill.videoOffer.empty()) RewardVideoOffer::Start(this, refill.videoOffer, take);
    else if (chosen.price.isDear) ShowShortage(ItemIds::Gems);
    else take();
}
