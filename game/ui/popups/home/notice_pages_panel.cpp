#include "game/ui/popups/home/notice_pages_panel.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/services/analytics.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/home/names.h"
#include "game/ui/popups/rewards/reward_panels.h"
#include "game/ui/popups/shop/shortage.h"

static std::string TextOf(const std::string& keyOrText) {
    const std::string text = Localization::Get(keyOrText);
    return text.empty() ? keyOrText : text;
}

ShopCatalog ShopCatalog::Of(const ActivityRecord& notice) {
    ShopCatalog page = {.notice = notice,
                        .tab = TextOf(notice.text1),
                        .title = TextOf(notice.title),
                        .text = TextOf(notice.text2),
                        .note = TextOf(notice.text3),
                        .rewards = CellsOf(NoticeList::GetRewards(notice)),
                        .gems = NoticeList::GetPrice(notice),
                        .isNew = !NoticeList::IsRead(notice.id)};
    for (std::size_t i = 0; i < page.rewards.size(); ++i)
        if (!notice.entries[i].amountText.empty()) page.rewards[i].label = TextOf(notice.entries[i].amountText);
    return page;
}

void NoticePagesPanel::Awake() {
    BasePanel::Awake();
    EventBus::Listen(this, Events::closeNotices, [this] {
        if (PanelManager::Top().Get() == this) CloseTop();
    });
}

void NoticePagesPanel::OnEnter() {
    BasePanel::OnEnter();
    NoticeList::Evaluate();
    pages.clear();
    for (const ActivityRecord& each : NoticeList::GetActive()) pages.push_back(ShopCatalog::Of(each));
    currentPage = 0;
    lookedAt = -1;
}

void NoticePagesPanel::Refresh() {
    if (PanelManager::Top().Get() != this) return;
    if (pages.empty()) {
        PanelManager::ShowToast(Localization::Get(Texts::noNews));
        return CloseTop();
    }
    for (ShopCatalog& each : pages) {
        each.price = Price::Of(ItemIds::Gems, each.gems);
        each.isOver = NoticeList::IsOver(each.notice);
    }
    ShopCatalog& seen = pages[currentPage];
    if (std::exchange(seen.isNew, false)) NoticeList::MarkRead(seen.notice.id);
    if (std::exchange(lookedAt, currentPage) != currentPage) Analytics::LogEvent("notice_page", seen.notice.id);
}

void NoticePagesPanel::Buy(int page) {
    const ShopCatalog wanted = pages.at(page);
    if (wanted.price.isDear) return ShowShortage(ItemIds::Gems);
    const auto bought = NoticeList::Buy(wanted.notice);
    if (!bought) return;
    std::erase_if(pages, [](const ShopCatalog& each) { return NoticeList::IsTaken(each.notice); });
    currentPage = 0;
    lookedAt = -1;
    PanelManager::PushPanel<RewardListPanel>(PanelId::RewardList).Show(*bought, wanted.title);
}
