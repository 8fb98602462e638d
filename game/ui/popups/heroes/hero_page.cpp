#include "game/ui/popups/heroes/hero_page.h"
#include "engine/motion/tweens.h"
#include "engine/system/input.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/progress/heroes/abilities.h"
#include "game/progress/heroes/hero_numbers.h"
#include "game/progress/heroes/upgrades_tab.h"
#include "game/progress/names.h"
#include "game/ui/home_page.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gear/gear_page.h"
#include "game/ui/popups/heroes/hero_panels.h"
#include "game/ui/popups/heroes/names.h"
#include "game/ui/popups/shop/shortage.h"
#include "game/ui/popups/upgrades/upgrade_panel.h"

#include <algorithm>

void HeroPage::Awake() {
    EventBus::Listen(this, Events::openPage, [this] { Leave(); });
    Watch({Events::equipmentChanged, Events::materialsChanged, Events::coinsChanged, Events::playerLevelUp}, [this] {
        canImproveGear = EquipData::HasBetterItem() || EquipData::HasMergeableSet();
        for (int slot = 1; slot <= slotCount; ++slot) canImproveGear |= CanImproveWorn(static_cast<EquipSlot>(slot));
        canUpgradeAll = GameDataManager::CanAdvanceChapter();
    });
}

// Opening, leaving, and the way from one hero to the next.

void HeroPage::Open(int whom) {
    EventBus::Send(Events::covered);
    gameObject.SetActive(false);  // until it covers the cards, another one can be tapped
    currentHero = whom;
    gameObject.SetActive(true);
    HideMenu(true);
}

void HeroPage::HideMenu(bool hide) {
    if (std::exchange(hidesMenu, hide) != hide) EventBus::Send(Events::menuHidden, hide);
}

void HeroPage::OnEnable() {
    ShowHero();
    RefreshTabs(true);
    transform.localPosition = Vec3(0);
    transform.localScale = Vec3(0.2f);
    Tweens::Start(this).Unscaled().Append(ScaleTo(gameObject, 1).In(0.15f));
}

void HeroPage::OnDisable() {
    Tweens::Kill(this);
    isHappy = false;
    upgrades->gameObject.SetActive(false);
}

void HeroPage::Leave() {
    EventBus::Send(Events::pageTurned);
    HideMenu(false);
    gameObject.SetActive(false);
}

void HeroPage::Update() {
    if (!Input::WentDown("Escape") || PanelManager::Top()) return;
    if (showsUpgrades) upgrades->OnCloseClick();
    else if (!GearPage::CloseView()) Leave();
}

static float SizeOf(int hero) { return hero == HeroId::Jester ? 1.2f : 1; }  // whose picture is wide

void HeroPage::ShowHero() {
    hero = HeroCard::Of(currentHero);
    name = HeroName(currentHero);
    hasSpecial = GameDataManager::HasClaimedInGroup(currentHero);
    constexpr int specials = 1000;  // and the number of the hero
    if (hasSpecial) special = SkillCell(specials + currentHero);
    unlocks = UnlocksOf(currentHero);
    hasNewUnlock = MarkAbilitiesSeen(currentHero);
    GameDataManager::MarkRecordSeen(currentHero);

    ownedHeroes = HeroesInOrder();
    std::erase_if(ownedHeroes, [](int each) { return !GameDataManager::HasIdInList(each); });
    const auto place = std::ranges::find(ownedHeroes, currentHero);
    hasPrevious = place != ownedHeroes.end() && place != ownedHeroes.begin();
    hasNext = place != ownedHeroes.end() && place + 1 != ownedHeroes.end();

    const auto figure = gameObject.Find(Parts::figure);
    Tweens::Kill(*figure);
    figure->transform.localScale = Vec3(SizeOf(currentHero));
}

void HeroPage::Step(int way) {
    if (way < 0 ? !hasPrevious : !hasNext) return;
    SoundManager::PlaySound(Sounds::page);
    currentHero = std::ranges::find(ownedHeroes, currentHero)[way];
    ShowHero();
    const auto figure = gameObject.Find(Parts::figure), mark = gameObject.Find(Parts::mark);
    figure->transform.localScale *= 1.2f;
    mark->transform.localScale = Vec3(0.7f);
    Tweens::Start(*figure).Unscaled().Append(ScaleTo(figure, SizeOf(currentHero)).In(0.2f).With(Ease::InQuad));
    Tweens::Start(*mark).Unscaled().Append(ScaleTo(mark, 1).In(0.3f).With(Ease::OutBack));
}

// Tabs.

void HeroPage::RefreshTabs(bool select) {
    hasTabs = !hero.isLocked && DayCounterKeys::GetTotal(Counter::GearGained) > 0;
    if (select) SetTab(hasTabs ? Tab::Gear : Tab::Abilities, false);
}

void HeroPage::SetTab(Tab tab, bool animate) {
    EventBus::Send(Events::pageTurned);
    currentTab = shownTab = tab;
    const bool isProfile = tab == Tab::Abilities;
    const auto shown = gameObject.Find(isProfile ? Parts::heroProfile : Parts::heroBoard);
    const auto hidden = gameObject.Find(isProfile ? Parts::heroBoard : Parts::heroProfile);
    const auto shownGroup = shown->Get<CanvasGroup>(), hiddenGroup = hidden->Get<CanvasGroup>();
    if (isProfile) hasNewUnlock = false;
    animate &= !shown->IsActiveSelf();  // gear and training share the board
    Tweens::Kill(*shown);
    Tweens::Kill(*hidden);
    shown->SetActive(true);
    shownGroup->alpha = animate ? 0 : 1;
    shown->transform.localScale = Vec3(animate ? 0.6f : 1);
    if (!animate) return hidden->SetActive(false);
    Tweens::Start(*shown)
        .Unscaled()
        .Append(FadeTo(shownGroup, 1).In(0.1f))
        .Join(FadeTo(hiddenGroup, 0).In(0.1f))
        .Insert(0, ScaleTo(shown, 1).In(0.2f))
        .Insert(0, ScaleTo(hidden, 0.6f).In(0.2f))
        .Callback([hidden] { hidden->SetActive(false); });
}

void HeroPage::Refresh() {
    if (currentTab != shownTab) SetTab(currentTab, true);
    picture = hero.picture + (isHappy ? ":joy" : "");
    hasUpgrades = IsUpgradesTabOpen();
    showsUpgrades = upgrades->gameObject.IsActiveSelf();
    canPlay = !hero.isLocked && currentTab != Tab::Training;
    isChosen = currentHero == GameDataManager::get_Instance().selection;
    canInvite = hero.isLocked && hero.price > 0;
    invitePrice = Price::Of(ItemIds::Gems, hero.price);
    RefreshTraining();
    RefreshValues();
}

void HeroPage::RefreshValues() {
    const HeroNumbers numbers = HeroNumbers::Of(currentHero);
    const HeroRow& row = DataTable<HeroRow>::Need(currentHero);
    const bool grows = currentTab == Tab::Training && !isFullyTrained;
    values = {{"icons/hearts", "berry", numbers.health, grows ? row.upgradeHealth : 0},
              {"icons/gladius", "D98418", numbers.attack, grows ? row.upgradeAttack : 0},
              {"icons/shield", "teal", numbers.guard, grows ? row.upgradeDamage : 0}};
}

void HeroPage::RefreshTraining() {
    trainingLevel = HeroUpgradeStore::GetLevel(currentHero);
    isFullyTrained = trainingLevel >= HeroUpgradeStore::maxLevel;
    trainingPrice = Price::Of(ItemIds::Meeple, HeroUpgradeStore::GetUpgradeCost(trainingLevel + 1));
    canTrain = HeroUpgradeStore::CanTrain(currentHero);
    trainingBadge = canTrain && currentTab != Tab::Training;
    gearBadge = canImproveGear && currentTab != Tab::Gear;
}

// What the player does with him.

void HeroPage::Rejoice(float seconds, std::function<void()> then) {
    isHappy = true;
    Tweens::Start(this).Unscaled().Interval(seconds).Callback([this, then] {
        isHappy = false;
        if (then) then();
    });
}

void HeroPage::Upgrade() {
    if (isHappy) return;
    if (isFullyTrained) return PanelManager::Refuse(Localization::Get(Texts::fullyTrained));
    if (!HeroUpgradeStore::Train(currentHero)) return ShowShortage(ItemIds::Meeple);
    SoundManager::PlaySound(Sounds::train);
    Rejoice(0.7f, {});
}

void HeroPage::UnlockHero() {
    GameDataManager::OpenRecordPanel(currentHero, [this] {
        ShowHero();
        RefreshTabs(false);
        Rejoice(1, {});
    });
}

void HeroPage::SelectHero() {
    if (isHappy && currentHero == GameDataManager::get_Instance().selection) return;  // he is on his way
    SoundManager::PlaySound(Sounds::heroChosen);
    GameDataManager::SelectItem(currentHero);
    constexpr Vec3 battleTab{0, -560, 0};
    Rejoice(0.4f, [this] {
        HideMenu(false);
        Tweens::Start(this)
            .Unscaled()
            .Append(MoveLocalTo(gameObject, battleTab).In(0.15f))
            .Join(ScaleTo(gameObject, 0.2f).In(0.15f))
            .Callback([this] {
                gameObject.SetActive(false);
                EventBus::Send(Events::openPage, HomePage::Battle);
                EventBus::Send(Events::heroReady);
            });
    });
}

void HeroPage::ShowStatsPanel() { PanelManager::PushPanel<HeroStatsPanel>(PanelId::HeroStats).Show(currentHero); }

void HeroPage::ShowUpgrades() { upgrades->Show(); }
