#include "game/ui/popups/gifts/free_reward_panel.h"
#include "game/data/player/counter_store.h"
#include "game/framework/event_bus.h"
#include "game/progress/names.h"
#include "game/run/game_root.h"
#include "game/ui/names.h"
#include "game/ui/popups/gifts/gift_views.h"

void FreeRewardPanel::OnEnter() {
    BasePanel::OnEnter();
    CounterStore::RecordDay(Counters::freeGifts);
    occasion = GameRoot::GetSwitch() ? "_holiday" : "";
    gifts.clear();
    for (const auto& [id, row] : DataTable<FreeGiftRow>::get_Rows()) gifts.push_back({id, CellsOf(row.rewards)});
}

void FreeRewardPanel::Refresh() {
    secondsLeft = CounterStore::SecondsUntilNextDay();
    for (Gift& each : gifts) each.isTaken = IsFreeGiftTaken(each.id);
}

void FreeRewardPanel::Take(int gift) {
    const int id = gifts.at(gift).id;
    ShowChest(ClaimFreeGift(id), ChestIn(DataTable<FreeGiftRow>::Need(id).rewards));
}

void FreeRewardPanel::OpenShop(const std::string& shelf) {
    CloseTop();
    EventBus::Send(Events::openShelf, shelf);
}
