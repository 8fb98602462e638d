#include "game/screens/home/home_screen.h"
#include "engine/base/clock.h"
#include "engine/system/application.h"
#include "engine/system/input.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/run/game_root.h"
#include "game/screens/home/names.h"
#include "game/ui/message_popup.h"
#include "game/ui/names.h"
#include "game/ui/panel_manager.h"
#include "game/ui/trusted_time.h"

void HomeScreen::Awake() {
    EventBus::Listen(this, Events::openPage, [this](HomePage wanted) { OpenPage(wanted); });
    EventBus::Listen(this, Events::menuHidden, [this](bool hidden) {
        fullViews += hidden ? 1 : -1;
        barsHidden = fullViews > 0;
    });
    Watch({Events::playerLevelUp, Events::rewardsChanged},
          [this] { levelRewards = GameDataManager::CountPendingLevelRewards(); });
}

// Neither a tab nor a swipe leads to a locked page.
void HomeScreen::StayOutside(int before) {
    page = before;
    PanelManager::ShowToast(Localization::Fill(Texts::locked, Localization::Get(Texts::firstChapter)));
}

void HomeScreen::Refresh() {
    if (shownPage >= 0 && page != shownPage && tabs[page].isLocked) StayOutside(shownPage);
    const int before = std::exchange(shownPage, page);
    if (before >= 0 && before != page) SoundManager::PlaySound(Sounds::tab);
    const double now = Service<Clock>().unscaledTime;
    if (now < nextLook && before == page) return;
    nextLook = now + 0.5;
    for (int i = 0; i < std::ssize(tabs); ++i) tabs[i].Refresh(HomePage(i), i != page);
    languageIsNew &= page != static_cast<int>(HomePage::Settings);  // there he sees it
    tabs.back().marker = languageIsNew;
}

void HomeScreen::OpenPanel(PanelId panel) {
    if (PanelManager::Has(panel)) PanelManager::PushPanel(panel);
}

// On one visit, in the player's first days.
void HomeScreen::RefreshFeatureBadge() {
    languageIsNew = !SaveStore::Load<bool>(SaveKeys::languageShown) && !GameDataManager::HasIdInList(HeroId::Smith);
    if (languageIsNew) SaveStore::Save(SaveKeys::languageShown, true);
}

void HomeScreen::OpenEnergy() {
    const auto open = [this] { OpenPanel(PanelId::Refill); };
    GameUtil::RunWhenTimeSynced(*this, open, open);
}

void HomeScreen::Update() {
    if (GameRoot::get_Instance().debugMode && Input::WentDown("Q")) OpenPanel(PanelId::Meeples);
    if (Input::WentDown("Escape") && !PanelManager::Top()) AskToQuit();
}

void HomeScreen::AskToQuit() {
    const auto text = [](const char* key) { return Localization::Get(key); };
    auto& box = PanelManager::PushPanel<MessagePopup>(PanelId::Message);
    box.Show(Application::Quit, BasePanel::CloseTop, text(Texts::quit), text(Texts::quitTitle));
    box.SetButtonLabels(text(Texts::quitYes), text(Texts::quitNo));
}
