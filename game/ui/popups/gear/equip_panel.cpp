#include "game/ui/popups/gear/equip_panel.h"
#include "engine/motion/tweens.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/progress/names.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gear/equip_star_up_panel.h"
#include "game/ui/popups/gear/names.h"
#include "game/ui/popups/gear/raised_gear.h"
#include "game/ui/popups/shop/shortage.h"
#include "game/ui/screen_input_blocker.h"

void EquipPanel::Build(Mode newMode, EquipItem& piece, std::function<void()> onPrimary,
                       std::function<void()> onSecondary) {
    static constexpr const char* captions[][2] = {
        {Texts::takeOff, Texts::replace}, {Texts::cancel, Texts::putIn}, {"", Texts::ok}, {"", Texts::wear}};
    mode = newMode;
    item = piece;
    actions.clear();
    if (onPrimary) actions.push_back({captions[mode - 1][0], std::move(onPrimary)});
    if (onSecondary) actions.push_back({captions[mode - 1][1], std::move(onSecondary)});
}

void EquipPanel::Refresh() {
    if (!item) return;  // it has gone into another one
    canChange = mode == Worn || mode == Unworn;
    canLevelUp = canChange && CanBuyLevel(*item);
    tile = CardOf(*item, canLevelUp);
    starRow.assign(item->stars > 0 ? EquipItem::mostStars : 0, {});
    for (int i = 0; i < item->stars; ++i) starRow[i].isLit = true;

    level = item->level;
    highestLevel = item->GetMaxLevel();
    isHighest = level >= highestLevel;
    const LevelPrice price = GetLevelPrice(*item);
    coins = Price::Of(ItemIds::Coins, price.coins);
    material = Price::Of(EquipData::MaterialItem(item->data->slot), price.materials);
    die = Price::Of(ItemIds::Die, item->GetRerollPrice());
    hasStarButton = mode != Look && item->data->quality == bestQuality && EquipData::GetStarRow(item->stars);
    canAddStar = CanAddStar(*item);
}

void EquipPanel::Act(int action) {
    const auto code = actions.at(action).code;  // it may open another piece here
    code();
}

static void Bounce(GameObject& value) {
    Tweens::Complete(value);
    Tweens::Start(value).Unscaled().Append(PunchScale(value, 0.2f).In(0.25f));
}

bool EquipPanel::LevelUp() {
    const Purchase answer = item ? BuyLevel(*item) : Purchase::NotPossible;
    if (answer == Purchase::AtLimit) PanelManager::Refuse(Localization::Get(Texts::levelReached));
    if (answer == Purchase::NoMaterial) ShowShortage(EquipData::MaterialItem(item->data->slot));
    if (answer == Purchase::NoCoins) ShowShortage(ItemIds::Coins);
    if (answer != Purchase::Done) return false;
    SoundManager::PlaySound(Sounds::raise);
    Bounce(*content->Find("Lines/Main/Value"));
    return true;
}

void EquipPanel::OnLevelUpPressed() {
    if (LevelUp()) TellAboveGear(Texts::levelled);
}

void EquipPanel::OnLevelUpHeld() {
    if (item && CanBuyLevel(*item)) LevelUp();
}

void EquipPanel::OnRerollClick(int line) {
    const Purchase answer = item ? BuyReroll(*item, line - 1) : Purchase::NotPossible;  // the first is the main value
    if (answer == Purchase::NoMaterial) ShowShortage(ItemIds::Die);
    if (answer != Purchase::Done) return;
    ScreenInputBlocker::GuardPanel(gameObject, 0.5f);  // a double click would throw away what he has yet to see
    SoundManager::PlaySound(Sounds::die);
    Bounce(*content->Find(fmt::format("Lines/{}/BesideDie", line)));
    TellAboveGear(Texts::rerolled);
}

void EquipPanel::OnLockClick() {
    if (!item) return;
    EquipData::SetLocked(*item, !item->locked);
    PanelManager::ShowToast(Localization::Get(item->locked ? Texts::locked : Texts::unlocked));
    CloseTop();
}

void EquipPanel::OnStarUpClick() {
    if (!item) return;
    PanelManager::SwitchPanel<EquipStarUpPanel>(PanelId::StarUp, true).Show(*item);
}
