#include "game/ui/popups/gear/equip_star_up_panel.h"
#include "engine/motion/animator.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/progress/names.h"
#include "game/ui/message_popup.h"
#include "game/ui/popups/gear/names.h"
#include "game/ui/popups/gear/raised_gear.h"
#include "game/ui/popups/shop/shortage.h"

#include <algorithm>

void EquipStarUpPanel::Awake() {
    BasePanel::Awake();
    Watch({Events::equipmentChanged}, [this] {
        if (item && !isWorking) BuildCandidates();
    });
}

void EquipStarUpPanel::OnEnter() {
    BasePanel::OnEnter();
    item = nullptr;
    isWorking = false;
}

void EquipStarUpPanel::Show(EquipItem& piece) {
    item = piece;
    isWorking = false;
    tile = CardWithNext(piece, GearLines(piece, false, 1));
    highestLevel = piece.GetMaxLevel();
    nextHighestLevel = EquipData::GetMaxLevelFor(piece.data->quality, piece.stars + 1);
    BuildCandidates();
}

void EquipStarUpPanel::BuildCandidates() {
    const EquipRow& row = *item->data;
    EquipData::Items equal = EquipData::ListItems(
        {.slot = row.slot, .tierLevel = row.tierLevel, .quality = row.quality, .excludeLocked = true});
    std::erase(equal, item);
    pieces = ListViews(equal, ListItemView::Mode::Feed);
    const StarRow* star = EquipData::GetStarRow(item->stars);
    slotCount = star ? star->pieceCount : 0;
    slots.assign(slotCount, {});
}

void EquipStarUpPanel::Refresh() {
    if (!item || isWorking) return;
    const StarRow* star = EquipData::GetStarRow(item->stars);
    price = Price::Of(ItemIds::Coins, star ? star->coins : 0);
    isFull = star && CountFilled(slots) == slotCount;
    for (ListItemView& each : pieces) {
        const bool isTaken = Contains(slots, each);
        each.clickable = isTaken || !isFull;
        each.SetSelected(isTaken);
    }
}

void EquipStarUpPanel::OnTileClicked(int index) { PutIn(slots, pieces.at(index)); }

void EquipStarUpPanel::DeselectSlot(int slot) { slots.at(slot) = {}; }

void EquipStarUpPanel::OnConfirmClick() {
    if (!item || isWorking || CountFilled(slots) < slotCount) return;
    if (price.isDear) return ShowShortage(ItemIds::Coins);
    if (std::ranges::none_of(slots, &ListItemView::IsWornOrRaised)) return AddStar();
    MessagePopup::Ask(Localization::Get(Texts::starQuestion), Texts::starTitle, [this] { AddStar(); });
}

void EquipStarUpPanel::AddStar() {
    EquipData::Items consumed;
    for (const ListItemView& each : slots) consumed.push_back(each.piece);
    const StarBought bought = BuyStar(*item, consumed);
    if (bought.answer != Purchase::Done) return;
    refunds = bought.refunds;
    isWorking = true;
    SoundManager::PlaySound(Sounds::star);
    gameObject.Get<Animator>()->Play("star");
}

void EquipStarUpPanel::ShowStar() { tile = CardOf(*item); }

void EquipStarUpPanel::FinishStar() {
    const bool canHaveMore = EquipData::GetStarRow(item->stars);
    if (canHaveMore) Show(*item);
    else CloseTop();
    ShowRaisedGear(*item, canHaveMore ? Texts::starAdded : Texts::allStars, refunds);
}
