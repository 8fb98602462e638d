#include "game/ui/popups/home/notice_pages_panel.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/progress/shop/notice_list.h"
#include "game/services/analytics.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/home/names.h"
#include "game/ui/popups/rewards/reward_panels.h"
#include "game/ui/popups/shop/shortage.h"

static std::string TextOf(const std::string& keyOrText) {
    const std::string text = Localization::Get(keyOrText);
    return text.empty() ? keyOrText : text;
}

void ShopCatalog::Build(const ActivityRecord& notice) {
    id = notice.id;
    tab = TextOf(notice.text1);
    title = TextOf(notice.title);
    text = TextOf(notice.text2);
    note = TextOf(notice.text3);
    rewards = CellsOf(NoticeList::GetRewards(notice));
    for (std::size_t i = 0; i < rewards.size(); ++i)
        if (!notice.entries[i].amountText.empty()) rewards[i].label = TextOf(notice.entries[i].amountText);
    gems = NoticeList::GetPrice(notice);
    isNew = !NoticeList::IsRead(notice.id);
}

void NoticePagesPanel::Awake() {
    BasePanel::Awake();
    EventBus::Listen(this, Events::closeNotices, [this] {
        if (PanelManager::Top().Get() == this) CloseTop();
    });
}

void NoticePagesPanel::OnEnter() {
    BasePanel::OnEnter();
    Show();
}

void NoticePagesPanel::Show() {
    NoticeList::Evaluate();
    BuildPages();
}

void NoticePagesPanel::BuildPages() {
    pages.clear();
    for (const ActivityRecord& each : NoticeList::GetActive()) pages.emplace_back().Build(each);
    currentPage = 0;
    lookedAt = -1;
}

void NoticePagesPanel::Refresh() {
    if (PanelManager::Top().Get() != this) return;
    if (pages.empty()) {
        PanelManager::ShowToast(Localization::Get(Texts::noNews));
        return CloseTop();
    }
    for (ShopCatalog& each : pages) each.price = Price::Of(ItemIds::Gems, each.gems);
    ShopCatalog& seen = pages[currentPage];
    if (std::exchange(seen.isNew, false)) NoticeList::MarkRead(seen.id);
    if (std::exchange(lookedAt, currentPage) != currentPage) Analytics::LogEvent("notice_page", seen.id);
}

void NoticePagesPanel::Buy(int page) {
    if (pages[page].price.isDear) return ShowShortage(ItemIds::Gems);
    const std::string title = pages[page].title;
    const auto bought = NoticeList::Buy(pages[page].id);
    if (!bought) return;
    Show();
    PanelManager::PushPanel<RewardListPanel>(PanelId::RewardList).Show(*bought, title);
}
