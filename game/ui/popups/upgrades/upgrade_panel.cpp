#include "game/ui/popups/upgrades/upgrade_panel.h"
#include "engine/motion/tweens.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/data/tables/number_text.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/hero_numbers.h"
#include "game/progress/names.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/item_tip.h"
#include "game/ui/popups/shop/shortage.h"
#include "game/ui/popups/upgrades/names.h"

#include <algorithm>

static constexpr int mostOfAKind = 7;

void UpgradePanel::Awake() {
    using enum UpgradeKind;
    for (const UpgradeKind kind : {Health, Attack, BonusDamage, LevelUpHeal, AttackInterval}) {
        slotViews.push_back({TokenCell("upgrade_" + MemberName(kind)), kind});
        SelectKind(kind, false);
    }
    Watch({Events::coinsChanged}, [this] {  // a step may have been bought elsewhere: the hero page has a board, too
        for (const UpgradeSlotView& each : slotViews)
            if (!isRolling) SelectKind(each.kind, false);
    });
    Watch({}, [this] {
        for (UpgradeSlotView& each : slotViews) each.name = Localization::Get("upgrade_" + MemberName(each.kind));
    });
    roller->pictures = {slotViews[1], slotViews[0], slotViews[2]};
}

void UpgradePanel::Show() {
    canClose = true;
    gameObject.SetActive(true);
}

void UpgradePanel::OnCloseClick() {
    SoundManager::PlaySound(Sounds::close);
    gameObject.SetActive(false);
    if (onClose) onClose();
}

void UpgradePanel::Refresh() {
    const UpgradeTrack& track = GameDataManager::get_Instance().chapterData.Value();
    const int level = GameDataManager::GetPlayerLevel();
    const UpgradeStepRow* next = track.GetNext();
    const bool isUsedUp = track.count >= level;
    isComplete = !next || (isUsedUp && level == GameDataManager::maxPlayerLevel);
    nextLevel = isUsedUp && !isComplete ? level + 1 : 0;
    canUpgrade = !isUsedUp && !isComplete && !isRolling;
    price = Price::Of(ItemIds::Coins, next ? next->price : 0);
}

// A chart whose corner reaches the token is complete; at the beginning, a little is there already.
void UpgradePanel::SelectKind(UpgradeKind kind, bool animate) {
    const auto slot = std::ranges::find(slotViews, kind, &UpgradeSlotView::kind);
    const auto& levels = GameDataManager::get_Instance().chapterData.Value().levels;
    const auto found = levels.find(kind);
    const int level = found == levels.end() ? 0 : found->second;
    const float reach = std::max(static_cast<float>(level) / mostOfAKind, 0.1f);
    const auto index = slot - slotViews.begin();
    const auto show = [this, index, level] { slotViews[index].level = level; };
    if (!animate) {
        show();
        slot->reach = reach;
        return;
    }
    const auto board = gameObject.Find(Parts::board), token = board->Find(MemberName(kind));
    Tweens::Start(token)
        .Unscaled()
        .Append(ScaleTo(token, 1.6f).In(0.7f).With(Ease::Linear))
        .Append(ScaleTo(token, 1).In(0.15f).With(Ease::Linear))
        .Callback(show)
        .Append(ShakePosition(board, {6, 6, 0}).In(0.3f));
    const auto grow = [this, index, from = slot->reach, reach](float progress) {
        slotViews[index].reach = Mix(from, reach, progress);
    };
    Tweens::Start(this).Unscaled().Append(Tween{.change = grow}.In(1));
}

void UpgradePanel::OnUpgradeClick() {
    if (!canUpgrade) return;
    if (price.isDear) return ShowShortage(ItemIds::Coins);
    const UpgradeStepRow* bought = GameDataManager::AdvanceChapter();
    if (!bought) return;
    SoundManager::PlaySound(Sounds::upgrade);
    isRolling = true;
    constexpr float seconds = 1.2f;
    const auto slot = std::ranges::find(slotViews, bought->kind, &UpgradeSlotView::kind);
    roller->RollTo(*slot, {slotViews.begin(), slotViews.end()}, seconds);
    const auto end = [self = Ref(*this), kind = bought->kind] {
        if (self) self->RollDone(kind);  // else the player has left home meanwhile
    };
    Tweens::Start(this).Unscaled().Interval(seconds).OnKill(end);
}

void UpgradePanel::RollDone(UpgradeKind kind) {
    isRolling = false;
    SoundManager::PlaySound(Sounds::upgradeGained);
    SelectKind(kind, true);
}

// What it is worth to the hero who was chosen.
void UpgradePanel::ShowKindTip(int slot) {
    const UpgradeSlotView& view = slotViews.at(slot);
    const auto& hero = DataTable<HeroRow>::Need(GameDataManager::get_Instance().selection);
    const float bonus = BoughtBonus(hero, view.kind);
    const bool isShare = view.kind == UpgradeKind::AttackInterval;
    RewardCell cell = view;
    cell.about = Localization::Fill(
        "upgrade_text_" + MemberName(view.kind),
        isShare ? PercentText(bonus / 1000 / hero.attackInterval) : NumberText(static_cast<int>(bonus)));
    PanelManager::PushPanel<ItemTip>(PanelId::ItemTip).Show(cell);
}
