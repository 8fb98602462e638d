#include "game/ui/popups/heroes/hero_info_popup.h"
#include "engine/motion/tweens.h"
#include "engine/system/input.h"
#include "game/core/sound_manager.h"
#include "game/framework/event_bus.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/abilities.h"
#include "game/progress/heroes/hero_numbers.h"
#include "game/ui/names.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/heroes/names.h"

#include <algorithm>

void HeroInfoPopup::Show() {
    heroId = GameDataManager::get_Instance().selection;
    gameObject.SetActive(true);
}

void HeroInfoPopup::OnEnable() {
    hero = HeroCard::Of(heroId);
    name = HeroName(heroId);
    const HeroNumbers own = HeroNumbers::Own(heroId);
    health = own.health, attack = own.attack;
    unlocks = UnlocksOf(heroId);
    hasAll = std::ranges::none_of(unlocks, &UnlockCell::isLocked);
    MarkAbilitiesSeen(heroId);
    GameDataManager::MarkRecordSeen(heroId);

    gameObject.Find(Parts::shade)->SetActive(true);
    const auto card = gameObject.Find(Parts::card);
    card->transform.localPosition = Vec3(0);
    card->transform.localScale = Vec3(0.2f);
    Tweens::Kill(this);
    Tweens::Start(this).Unscaled().Append(ScaleTo(card, 1).In(0.15f));
}

void HeroInfoPopup::Update() {
    if (Input::WentDown("Escape") && !PanelManager::Top()) OnCloseClicked();
}

void HeroInfoPopup::FlyAway(std::function<void()> then) {
    gameObject.Find(Parts::shade)->SetActive(false);
    const auto card = gameObject.Find(Parts::card);
    Tweens::Kill(this);
    Timeline& way = Tweens::Start(this).Unscaled().Append(ScaleTo(card, 0.2f).In(0.15f));
    if (flyTarget) way.Join(MoveTo(card, flyTarget->transform.Position()).In(0.15f));
    way.Callback([this, then] {
        gameObject.SetActive(false);
        if (then) then();
    });
}

void HeroInfoPopup::OnSelectClicked() {
    SoundManager::PlaySound(Sounds::heroChosen);
    GameDataManager::SelectItem(heroId);
    FlyAway([] { EventBus::Send(Events::heroReady); });
}

void HeroInfoPopup::OnCloseClicked() {
    SoundManager::PlaySound(Sounds::close);
    FlyAway({});
}
