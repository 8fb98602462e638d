#include "game/ui/popups/gather/timed_slots_panel.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "game/data/tables/localization.h"
#include "game/progress/game_data_manager.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gather/names.h"
#include "game/ui/popups/gather/slot_assign_panel.h"
#include "game/ui/popups/rewards/reward_list_view.h"
#include "game/ui/popups/shop/shortage.h"

// What he brings in any case, and what only perhaps.
static std::vector<TimedSlotView::Find> FindsOf(const TimedSlotRow& place) {
    std::vector<TimedSlotView::Find> finds;
    const auto add = [&finds](const std::string& picture, const std::vector<int>& range) {
        if (range.size() == 2 && range[1] > 1) finds.push_back({picture, range[0]});
    };
    const auto item = [](int id) { return GameDataManager::GetRewardInfo(id).picture; };
    add(item(ItemIds::Coins), place.coinRange);
    add(item(ItemIds::Felt), place.equipTypeCountRange);
    add(item(ItemIds::Die), place.item8Range);
    add("figures/pieces/ring", place.dropCountRange);
    return finds;
}

void TimedSlotsPanel::OnEnter() {
    slots.clear();
    for (const auto& [id, row] : DataTable<TimedSlotRow>::get_Rows())
        slots.push_back({.place = id,
                         .name = Localization::Get(fmt::format("chapter_name_{}", id)),
                         .most = Gathering::sendsADay,
                         .duration = 60 * row.durationMinutes,
                         .finds = FindsOf(row)});
    lastTipTime = -1e9;
    BasePanel::OnEnter();
}

void TimedSlotsPanel::Refresh() {
    for (TimedSlotView& each : slots) {
        const TimedSlotRecord& slot = *Gathering::Get(each.place);
        RegenResource& time = Gathering::TimeOf(slot);
        each.state = TimedSlotView::State(slot.state);
        each.left = Gathering::SendsLeft(each.place);
        each.canSend = slot.state == TimedSlotRecord::Idle && each.left > 0;
        each.secondsLeft = time.RemainingSeconds();
        each.progress = time.Progress();
        each.hero = slot.assignedId;
        each.picture = each.hero ? HeroPicture(each.hero) : "";
        each.bestRoom = Shortcuts::GetOrDefault(GameDataManager::get_Instance().bestValues.Value(), each.hero);
        each.price = Price::Of(ItemIds::Gems, Gathering::CallBackPrice(each.place));
    }
    ShowTips();
}

void TimedSlotsPanel::ShowTips() {
    constexpr int tips = 10;
    constexpr double pause = 30;
    const double now = Service<Clock>().unscaledTime;
    if (now - lastTipTime < pause) return;
    lastTipTime = now;
    for (TimedSlotView& each : slots) {
        const bool waits = Gathering::TimeOf(*Gathering::Get(each.place)).IsWaitingForClock();
        each.tip = waits ? 0 : chat.Range(1, tips + 1);
    }
}

void TimedSlotsPanel::OnAssign(int slot) {
    PanelManager::PushPanel<SlotAssignPanel>(PanelId::SlotAssign).slotId = slots.at(slot).place;
}

void TimedSlotsPanel::OnCollect(int slot) {
    constexpr int plum = 2;
    ShowChest(Gathering::Unpack(slots.at(slot).place), plum);
}

void TimedSlotsPanel::OnSkip(int slot) {
    if (slots.at(slot).price.isDear) return ShowShortage(ItemIds::Gems);
    const int place = slots.at(slot).place, gems = Gathering::CallBackPrice(place);
    MessagePopup::Ask(
        gems > 0 ? Localization::Fill(Texts::callBackQuestion, gems) : Localization::Get(Texts::callBackFree),
        Texts::callBackTitle, [place] { Gathering::CallBack(place); });
}
