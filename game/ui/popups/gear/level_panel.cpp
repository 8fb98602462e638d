#include "game/ui/popups/gear/level_panel.h"
#include "engine/motion/animator.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/progress/names.h"
#include "game/ui/message_popup.h"
#include "game/ui/popups/gear/names.h"
#include "game/ui/popups/gear/raised_gear.h"
#include "game/ui/popups/shop/shortage.h"
#include "game/ui/widgets/loop_scroll_list.h"

void LevelPanel::Awake() {
    BasePanel::Awake();
    Watch({Events::equipmentChanged}, [this] {
        if (!isWorking) Rebuild();
    });
}

void LevelPanel::OnEnter() {
    BasePanel::OnEnter();
    Rebuild();
    content->GetInChildren<LoopScrollList>()->JumpTo(0);
}

void LevelPanel::Rebuild() {
    isWorking = false;
    chosen = nullptr;
    pieces = ListViews(EquipData::ListMergeItems({.quality = bestQuality}), ListItemView::Mode::Feed);
    whyNone = EquipData::ListItems({.quality = bestQuality}).empty() ? Texts::noRoyalGear : Texts::allAtTopTier;
}

void LevelPanel::Refresh() {
    if (isWorking) return;
    hasChosen = bool(chosen);
    if (!chosen) return;
    const TierPrice cost = GetTierPrice(*chosen);
    fullPrice = Price::Of(ItemIds::Gems, cost.full);
    price = Price::Of(ItemIds::Gems, cost.now);
    isSale = cost.now != cost.full;
}

void LevelPanel::OnTileClicked(int index) {
    for (ListItemView& each : pieces) each.SetSelected(&each == &pieces.at(index));
    chosen = pieces[index].piece;
    const EquipRow& row = *chosen->data;
    const auto raised = EquipData::CreateItem(row.type, row.quality, true, row.tierLevel + 10);
    raised->SetLevel(chosen->level);
    std::vector<RewardStat> next = GearLines(*chosen);
    next[0] = GearLines(*raised)[0];
    tile = CardWithNext(*chosen, next);
}

void LevelPanel::ConfirmUpgrade() {
    if (price.isDear) return ShowShortage(ItemIds::Gems);
    const auto raise = [this, asked = price.count] { Upgrade(asked); };
    MessagePopup::Ask(Localization::Fill(Texts::tierQuestion, price.count), Texts::tierTitle, raise, Texts::tierButton);
}

void LevelPanel::Upgrade(std::int64_t asked) {
    if (!chosen || isWorking) return;
    if (GetTierPrice(*chosen).now != asked) {  // a sale has begun or ended
        Refresh();
        return ConfirmUpgrade();
    }
    if (BuyTier(*chosen) != Purchase::Done) return;  // he has been told why
    isWorking = true;
    SoundManager::PlaySound(Sounds::raise);
    gameObject.Get<Animator>()->Play("raise");
}

void LevelPanel::ShowTier() { tile = CardOf(*chosen); }

void LevelPanel::FinishUpgrade() {
    EquipItem& raised = *chosen;
    Rebuild();
    ShowRaisedGear(raised, Texts::tierRaised, {});
}
