#include "game/ui/popups/refill_popup.h"
#include "game/data/player/counter_store.h"
#include "game/progress/game_data_manager.h"

constexpr int videosADay = 4;
constexpr auto bought = "energy_bought", watched = "energy_videos";

void RefillPopup::Refresh() {
    for (RefillOffer& each : offers) {
        each.price = 100 + 50 * CounterStore::Get(bought);
        each.videos = each.byVideo ? videosADay - CounterStore::Get(watched) : 0;
    }
}

void RefillPopup::Take(int index) {
    const RefillOffer& offer = offers.at(index);
    if (!offer.byVideo && !GameDataManager::get_Instance().AddGems(-offer.price, true)) return CloseTop();
    GameDataManager::AddRegenResource(offer.amount, true);
    CounterStore::Add(offer.byVideo ? watched : bought, 1);
    CloseTop();
}
