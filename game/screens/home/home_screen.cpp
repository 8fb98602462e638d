#include "game/screens/home/home_screen.h"
#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "engine/system/application.h"
#include "engine/system/input.h"
#include "engine/ui/controls.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/upgrades_tab.h"
#include "game/progress/names.h"
#include "game/progress/reward_grant.h"
#include "game/progress/shop/notice_list.h"
#include "game/run/game_root.h"
#include "game/screens/home/main_menu.h"
#include "game/screens/home/names.h"
#include "game/screens/names.h"
#include "game/screens/unsaved_notice.h"
#include "game/ui/message_popup.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/heroes/hero_info_popup.h"
#include "game/ui/popups/rewards/reward_panels.h"
#include "game/ui/popups/shop/shop_panel.h"
#include "game/ui/small_panels.h"
#include "game/ui/trusted_time.h"
#include "game/ui/web_page_panel.h"

#include <fmt/format.h>

void HomeScreen::Awake() {
    EventBus::Listen(this, Events::openPage, [this](int wanted) { SelectPage(wanted); });
    EventBus::Listen(this, Events::openShelf, [this](const std::string& shelf) { OpenShop(shelf); });
    EventBus::Listen(this, Events::menuHidden, [this](bool hidden) {
        fullViews += hidden ? 1 : -1;
        barsHidden = fullViews > 0;
    });
    Watch({Events::playerLevelUp, Events::rewardsChanged},
          [this] { levelRewards = GameDataManager::CountPendingLevelRewards(); });
    for (const Ref<Toggle>& tab : gameObject.Find("Tabs")->GetAllInChildren<Toggle>())
        tab->onClick.Add(this, [this] {
            if (page == shownPage) SoundManager::PlaySound(Sounds::tab);  // the chosen one; a new page has its own
        });
}

// The language mark shows on one visit, in the player's first days.
void HomeScreen::RefreshFeatureBadge() {
    languageIsNew = !SaveStore::Load<bool>(SaveKeys::languageShown) && !GameDataManager::HasIdInList(HeroId::Smith);
    if (languageIsNew) SaveStore::Save(SaveKeys::languageShown, true);
}

static void GiveGems() {
    const Rewards gems = GrantRewards({RewardEntry::Of(ItemIds::Gems, 300)});
    PanelManager::PushPanel<RewardListPanel>(PanelId::Gift).Show(gems, Localization::Get(Texts::gift));
}

// Neither a tab nor a swipe leads to a locked page.
void HomeScreen::StayOutside(int before) {
    page = before;
    PanelManager::Refuse(
        Localization::Fill(Texts::chapterLocked, Localization::Get(fmt::format(Texts::chapterName, 1))));
}

void HomeScreen::Refresh() {
    const bool isLocked = page == HomePage::Upgrades && !IsUpgradesTabOpen();
    if (shownPage >= 0 && page != shownPage && isLocked) StayOutside(shownPage);
    const int before = std::exchange(shownPage, page);
    if (before >= 0 && before != page) {
        SoundManager::PlaySound(Sounds::tab);
        EventBus::Send(Events::covered);
        gameObject.GetInChildren<MainMenu>()->CollapseModeList();
    }
    const double now = Service<Clock>().unscaledTime;
    if (now >= nextLook || before != page) LookAtTabs(), nextLook = now + 0.5;
    LookAtLock();
    Rest();
    if (now >= nextNews) NoticeList::Evaluate(), nextNews = now + 5;
}

// While the player reads a panel, nothing behind it calls for him.
void HomeScreen::Rest() {
    const bool before = std::exchange(rests, IsCovered());
    if (rests == before) return;
    for (const Ref<Animator>& each : gameObject.GetAllInChildren<Animator>()) each->rests = rests;
}

void HomeScreen::LookAtTabs() {
    for (int i = 0; i < std::ssize(tabs); ++i) tabs[i].Refresh(i, i != page);
    languageIsNew &= page != HomePage::Settings;  // there he sees it
    tabs.back().marker = languageIsNew;
}

void HomeScreen::LookAtLock() {
    const bool isOpen = IsUpgradesTabOpen();
    if (isOpen && !upgradesShown && page == HomePage::Upgrades) EndUnlock();  // he was faster
    HomeTabButton& upgrades = tabs[HomePage::Upgrades];
    upgrades.isLocked = !isOpen || !upgradesShown;
    upgrades.isOpening = isOpen && !upgradesShown && !IsCovered();
}

void HomeScreen::OpenShop(const std::string& shelf) {
    SelectPage(HomePage::Shop);
    gameObject.GetInChildren<ShopPanel>()->ShowShelf(shelf);
}

void HomeScreen::OpenCounterPanel() {
    const auto open = [] { PanelManager::PushPanel(PanelId::Refill); };
    GameUtil::RunWhenTimeSynced(*this, open, open);
}

bool HomeScreen::IsCovered() const { return PanelManager::Top() || barsHidden; }

bool HomeScreen::IsLockOpening() const {
    return (IsUpgradesTabOpen() && !upgradesShown) || gameObject.GetInChildren<MainMenu>()->HasLockToOpen();
}

bool HomeScreen::IsBusy() const {
    const auto isOpen = [](const auto& view) { return view && view->gameObject.IsActive(); };
    return IsCovered() || isOpen(Scene::Find<WaitingPanel>()) || isOpen(Scene::Find<HeroInfoPopup>()) ||
           isOpen(Scene::Find<WebPagePanel>());
}

void HomeScreen::Update() {
    if (GameRoot::get_Instance().debugMode) {
        if (Input::WentDown("Q")) PanelManager::PushPanel(PanelId::Meeples);
        if (Input::WentDown("E")) GiveGems();
    }
    if (Input::WentDown("Escape") && !IsBusy()) UnsavedNotice::AskToQuit();
}
