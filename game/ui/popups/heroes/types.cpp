#include "game/ui/popups/heroes/hero_grid.h"
#include "game/ui/popups/heroes/hero_info_popup.h"
#include "game/ui/popups/heroes/hero_page.h"
#include "game/ui/popups/heroes/hero_panels.h"
#include "game/ui/popups/heroes/hero_track_panel.h"
#include "game/ui/popups/upgrades/upgrade_panel.h"

static void RegisterHeroPage(Types& types) {
    types.Add<HeroValue>().Fields<&HeroValue::icon, &HeroValue::color, &HeroValue::value, &HeroValue::gain>();
    types.Add<HeroPage>()
        .Fields<&HeroPage::currentTab, &HeroPage::hasTabs, &HeroPage::currentHero, &HeroPage::hero, &HeroPage::name>()
        .Fields<&HeroPage::picture, &HeroPage::hasPrevious, &HeroPage::hasNext, &HeroPage::values>()
        .Fields<&HeroPage::special, &HeroPage::hasSpecial, &HeroPage::unlocks, &HeroPage::hasNewUnlock>()
        .Fields<&HeroPage::trainingLevel, &HeroPage::trainingPrice, &HeroPage::canTrain, &HeroPage::isFullyTrained>()
        .Fields<&HeroPage::isHappy, &HeroPage::canPlay, &HeroPage::isChosen, &HeroPage::canInvite,
                &HeroPage::invitePrice, &HeroPage::hasUpgrades, &HeroPage::canUpgradeAll, &HeroPage::upgrades,
                &HeroPage::showsUpgrades, &HeroPage::gearBadge, &HeroPage::trainingBadge>()
        .Methods<&HeroPage::Leave, &HeroPage::PrevHero, &HeroPage::NextHero, &HeroPage::Upgrade>()
        .Methods<&HeroPage::UnlockHero, &HeroPage::SelectHero, &HeroPage::ShowStatsPanel, &HeroPage::ShowUpgrades>();
}

static void RegisterPanels(Types& types) {
    types.Add<HeroInfoPopup>()
        .Fields<&HeroInfoPopup::heroId, &HeroInfoPopup::hero, &HeroInfoPopup::name, &HeroInfoPopup::health,
                &HeroInfoPopup::attack>()
        .Fields<&HeroInfoPopup::unlocks, &HeroInfoPopup::hasAll, &HeroInfoPopup::flyTarget>()
        .Methods<&HeroInfoPopup::Show, &HeroInfoPopup::OnSelectClicked, &HeroInfoPopup::OnCloseClicked>();
    types.Add<HeroLevelUpPanel, BasePanel>()
        .Fields<&HeroLevelUpPanel::name, &HeroLevelUpPanel::picture, &HeroLevelUpPanel::fromLevel>()
        .Fields<&HeroLevelUpPanel::toLevel, &HeroLevelUpPanel::unlocks>();
    types.Add<HeroOptionView>()
        .Fields<&HeroOptionView::heroId, &HeroOptionView::picture, &HeroOptionView::isSelected>();
    types.Add<FirstHeroPanel, BasePanel>()
        .Fields<&FirstHeroPanel::options, &FirstHeroPanel::canStart>()
        .Methods<&FirstHeroPanel::SelectOption, &FirstHeroPanel::StartRun, &FirstHeroPanel::SelectDefaultAndStart>();
    types.Add<EquipStatLine>().Fields<&EquipStatLine::kind, &EquipStatLine::value>();
    types.Add<HeroStatsPanel, BasePanel>().Fields<&HeroStatsPanel::rows>();
}

static void RegisterTracks(Types& types) {
    types.Add<RewardTrackItem>()
        .Fields<&RewardTrackItem::toValue, &RewardTrackItem::progress, &RewardTrackItem::reward>()
        .Fields<&RewardTrackItem::isClaimable, &RewardTrackItem::isClaimed>();
    types.Add<RewardTrackPage>().Fields<&RewardTrackPage::items>();
    types.Add<RewardTrackView>()
        .Fields<&RewardTrackView::recordId, &RewardTrackView::picture, &RewardTrackView::bestValue,
                &RewardTrackView::isLocked>()
        .Fields<&RewardTrackView::pages, &RewardTrackView::currentPage>()
        .Fields<&RewardTrackView::hasPrevious, &RewardTrackView::hasNext>();
    types.Add<HeroTrackPanel, BasePanel>()
        .Fields<&HeroTrackPanel::rows, &HeroTrackPanel::topRoom, &HeroTrackPanel::topName>()
        .Fields<&HeroTrackPanel::topPicture, &HeroTrackPanel::runsDone, &HeroTrackPanel::runsWanted>()
        .Fields<&HeroTrackPanel::bonusGems, &HeroTrackPanel::canClaim, &HeroTrackPanel::hasClaimed>()
        .Methods<&HeroTrackPanel::PreviousPage, &HeroTrackPanel::NextPage>()
        .Methods<&HeroTrackPanel::Claim, &HeroTrackPanel::ClaimBonus>();
}

void RegisterHeroPanels(Types& types) {
    types.Add<HeroCard>()
        .Fields<&HeroCard::heroId, &HeroCard::picture, &HeroCard::level, &HeroCard::exp, &HeroCard::expNeeded>()
        .Fields<&HeroCard::isHighest, &HeroCard::isLocked, &HeroCard::isNew, &HeroCard::isGuest, &HeroCard::price>();
    types.Add<UnlockCell, RewardCell>().Fields<&UnlockCell::level, &UnlockCell::isLocked, &UnlockCell::isNew>();
    types.Add<HeroGrid>()
        .Fields<&HeroGrid::mainCard, &HeroGrid::cards, &HeroGrid::isCovered>()
        .Methods<&HeroGrid::OpenSelected, &HeroGrid::OpenHero, &HeroGrid::OpenDetail, &HeroGrid::CloseDetail>()
        .Methods<&HeroGrid::OnTrialClicked>();
    RegisterHeroPage(types);
    RegisterPanels(types);
    RegisterTracks(types);
}
