#include "game/ui/popups/heroes/hero_grid.h"
#include "engine/motion/tweens.h"
#include "engine/scene/scene.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/hero_guests.h"
#include "game/progress/names.h"
#include "game/ui/names.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/heroes/hero_page.h"
#include "game/ui/popups/heroes/names.h"
#include "game/ui/popups/rewards/reward_video_offer.h"

void HeroGrid::Awake() {
    constexpr std::size_t places = 6;
    const std::vector<std::string> changes = {Events::heroUnlocked, Events::newHeroCount, Events::selectionChanged,
                                              Events::heroExperienceLevelUp, Events::playerLevelUp};
    Watch(changes, [this] {
        mainCard = HeroCard::Of(GameDataManager::get_Instance().selection);
        cards.clear();
        for (const int hero : HeroesInOrder()) cards.push_back(HeroCard::Of(hero));
        while (cards.size() < places) cards.push_back({.picture = "figures/pieces/unknown"});
    });
}

void HeroGrid::Refresh() {
    if (!page || !page->HidesMenu()) isCovered = false;
}

void HeroGrid::Open(int hero) {
    if (!page) page = Scene::Find<HeroPage>();
    if (!page) return;
    SoundManager::PlaySound(Sounds::page);
    page->Open(hero);
    Tweens::Start(this).Unscaled().Interval(0.15f).Callback([this] { isCovered = true; });
}

void HeroGrid::OpenSelected() { Open(mainCard.heroId); }

void HeroGrid::OpenHero(int card) {
    if (gameObject.Find(fmt::format(Parts::detail, card))->IsActiveSelf()) return;  // it folds up; two taps meant that
    Open(cards.at(card).heroId);
}

void HeroGrid::OpenDetail(int card) {
    const auto detail = gameObject.Find(fmt::format(Parts::detail, card));
    detail->SetActive(true);
    detail->transform.localScale = {1, 0, 1};
    Tweens::Kill(*detail);
    Tweens::Start(*detail).Unscaled().Append(ScaleYTo(detail, 1).In(0.2f));
}

void HeroGrid::CloseDetail(int card) {
    const auto detail = gameObject.Find(fmt::format(Parts::detail, card));
    Tweens::Kill(*detail);
    Tweens::Start(*detail).Unscaled().Append(ScaleYTo(detail, 0).In(0.2f)).Callback([detail] {
        detail->SetActive(false);
    });
}

void HeroGrid::OnTrialClicked(int card) {
    const int hero = cards.at(card).heroId;
    if (hero == GameDataManager::get_Instance().selection) return CloseDetail(card);  // he has said yes
    const auto come = [=, this] {
        CloseDetail(card);
        SoundManager::PlaySound(Sounds::heroChosen);
        HeroGuests::Invite(hero);
        GameDataManager::SelectItem(hero);
        PanelManager::ShowToast(Localization::Fill(Texts::heroTried, HeroName(hero)));
        EventBus::Send(Events::heroReady);
    };
    if (HeroGuests::IsInvited(hero)) come();
    else RewardVideoOffer::Start(this, Offers::heroTrial, come);
}
