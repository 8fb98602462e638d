#include "game/ui/popups/rewards/reward_list_view.h"
#include "engine/motion/animator.h"
#include "game/core/sound_manager.h"
#include "game/framework/event_bus.h"
#include "game/progress/names.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/names.h"

void ShowChest(const Rewards& given, int chest) {
    if (given.empty()) return;
    PanelManager::PushPanel<RewardListView>(PanelId::RewardReveal).Build(given, std::max(chest - 1, 0));
}

void RewardListView::OnEnter() {
    RewardPanel::OnEnter();
    phase = Phase::Closed;
    revealed = 0;
    canGoOn = wantsNext = false;
    gameObject.Get<Animator>()->speed = 1;
    Tweens::Kill(this);
    EventBus::Send(Events::menuHidden, true);
}

void RewardListView::OnExit() {
    EventBus::Send(Events::menuHidden, false);
    RewardPanel::OnExit();
}

void RewardListView::Build(const Rewards& given, int newStyle) {
    rewards = given;
    style = newStyle;
    canGoOn = rewards.empty();  // there is nothing to wait for
}

void RewardListView::Refresh() {
    RewardPanel::Refresh();
    chest = chests.at(style);
    left = static_cast<int>(cells.size()) - revealed;
}

void RewardListView::ApplyOpenedBackground() {
    phase = Phase::Open;
    SoundManager::PlaySound(Sounds::chest);
}

void RewardListView::ShowNext() {
    if (!canGoOn) {
        wantsNext = phase == Phase::Revealing && left > 0;
        if (phase != Phase::Summary) gameObject.Get<Animator>()->speed = 4;  // he is in a hurry
        return;
    }
    if (phase == Phase::Summary || rewards.empty()) CloseTop();
    else if (left > 0) Reveal();
    else PlaySummary();
}

void RewardListView::Reveal() {
    if (left == 0) return OnRevealFinished();
    shown = cells[revealed++];
    phase = Phase::Revealing;
    canGoOn = false;
    gameObject.Get<Animator>()->Play("reveal");
    constexpr int rare = 3;
    SoundManager::PlaySound(shown.quality < rare ? Sounds::reward : Sounds::rareReward);
}

void RewardListView::OnRevealFinished() {
    canGoOn = true;
    if (std::exchange(wantsNext, false)) ShowNext();
    else gameObject.Get<Animator>()->speed = 1;
}

void RewardListView::PlaySummary() {
    phase = Phase::Summary;
    canGoOn = false;
    Tweens::Start(this).Unscaled().Interval(1).Callback([this] { canGoOn = true; });
}
