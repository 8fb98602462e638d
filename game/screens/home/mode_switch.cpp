#include "engine/motion/tweens.h"
#include "engine/scene/prefab.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/hero_tracks.h"
#include "game/progress/names.h"
#include "game/screens/home/main_menu.h"
#include "game/screens/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/item_tip.h"

#include <algorithm>

// The three series of chapters and endless play.

static const char* EmblemOf(GameMode mode) {
    static constexpr const char* emblems[] = {"icons/treasure-map", "icons/infinity", "icons/crossed-swords",
                                              "icons/crown"};
    return emblems[static_cast<int>(mode)];
}

ModeButton MainMenu::ButtonOf(GameMode mode) const {
    const bool isOpen = ConfigTableLoader::IsModeOpen(mode);
    const bool isKnown = mode == GameMode::Adventure || visitedModes.Value().contains(mode);
    return {mode, static_cast<int>(mode), EmblemOf(mode), isOpen, isOpen && !isKnown};
}

void MainMenu::RefreshModes() {
    shownMode = ButtonOf(currentMode);
    modeButtons.clear();
    for (const GameMode mode : chapterModes)
        if (mode != currentMode) modeButtons.push_back(ButtonOf(mode));
    hasNewMode = std::ranges::any_of(modeButtons, &ModeButton::isNew);
    endless = ButtonOf(GameMode::Endless);
    endless.isNew = HeroTrackManager::GetNewContentFlag();
    const bool isFree = !PanelManager::Top() && std::ranges::none_of(nodes, &ChapterNode::isOpening);
    endless.isOpening = endless.isOpen && !endlessShown && isFree;
    endless.isOpen = endless.isOpen && endlessShown;
    endlessRewards = currentMode == GameMode::Endless ? 0 : HeroTrackManager::CountClaimable();
    modeOneLabel = currentMode == GameMode::Endless ? Texts::endlessBack : fmt::format(Texts::series, endless.number);
}

void MainMenu::CollapseModeList() {
    Tweens::Kill(*modeDropDown);
    modeDropDown->SetSize({modeDropDown->Size().x, 0});
}

void MainMenu::OnModeListButton() {
    constexpr float openHeight = 154;
    const Vec2 size = modeDropDown->Size();
    const bool isOpen = std::abs(size.y - openHeight) <= 1;
    if (!isOpen && size.y > 1) return;  // it moves
    Tweens::Start(*modeDropDown).Unscaled().Append(SizeTo(modeDropDown, {size.x, isOpen ? 0 : openHeight}).In(0.2f));
}

static void Refuse(const ModeButton& closed) {
    const int chapter = ConfigTableLoader::GetOpeningLevel(closed.mode);
    const std::string name = Localization::Get(fmt::format(Texts::chapterName, chapter));
    PanelManager::Refuse(Localization::Fill(fmt::format(Texts::seriesLocked, closed.number), name));
}

void MainMenu::SwitchMode(int button) {
    const ModeButton wanted = modeButtons.at(button);
    if (!wanted.isOpen) return Refuse(wanted);
    PlayModeTransition(wanted.mode);
}

void MainMenu::OnEndlessButton() {
    if (!HeroTrackManager::IsUnlocked()) return Refuse(endless);
    PlayModeTransition(currentMode == GameMode::Endless ? modeBeforeEndless.Value() : GameMode::Endless);
}

void MainMenu::OnEndlessShown() { endlessShown = true; }

// The lid takes all touches, so nobody changes his mind below it.
void MainMenu::PlayModeTransition(GameMode next) {
    if (lid) return;
    lid = Spawn(Prefabs::boxLid, PanelManager::NoticeLayer());
    lid->Get<BoxLid>()->next = ButtonOf(next);
    SoundManager::PlaySound(Sounds::lid);
    Tweens::Start(this).Unscaled().Interval(0.8f).Callback([=, this] { ApplyMode(next); });
    Tweens::Start(lid).Unscaled().Interval(1.5f).Callback([lid = lid] { lid->Destroy(); });
}

void MainMenu::ApplyMode(GameMode next) {
    if (next == GameMode::Endless) {
        modeBeforeEndless = currentMode;
        HeroTrackManager::ConsumeNewContentFlag();
    }
    visitedModes.Value().insert(next);
    visitedModes.Save();
    currentMode = next;
    GameDataManager::get_Instance().savedEnumA = next;
    CollapseModeList();
    ShowSeries();
}

void MainMenu::ShowModeTip() {
    PanelManager::PushPanel<ItemTip>(PanelId::ItemTip)
        .SetTexts(Localization::Get(fmt::format(Texts::series, shownMode.number)),
                  Localization::Get(fmt::format(Texts::seriesTip, shownMode.number)));
}
