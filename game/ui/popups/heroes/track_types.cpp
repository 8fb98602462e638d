#include "game/ui/popups/heroes/hero_track_panel.h"

void RegisterHeroTracks(Types& types) {
    types.Add<RewardTrackItem>()
        .Fields<&RewardTrackItem::toValue, &RewardTrackItem::progress, &RewardTrackItem::reward>()
        .Fields<&RewardTrackItem::isClaimable, &RewardTrackItem::isClaimed>();
    types.Add<RewardTrackPage>().Fields<&RewardTrackPage::items>();
    types.Add<RewardTrackView>()
        .Fields<&RewardTrackView::picture, &RewardTrackView::bestValue, &RewardTrackView::isLocked>()
        .Fields<&RewardTrackView::pages, &RewardTrackView::currentPage>()
        .Fields<&RewardTrackView::hasPrevious, &RewardTrackView::hasNext>();
    types.Add<HeroTrackPanel, BasePanel>()
        .Fields<&HeroTrackPanel::rows, &HeroTrackPanel::topRoom, &HeroTrackPanel::topName>()
        .Fields<&HeroTrackPanel::topPicture, &HeroTrackPanel::runsDone, &HeroTrackPanel::runsWanted>()
        .Fields<&HeroTrackPanel::bonusGems, &HeroTrackPanel::canClaim, &HeroTrackPanel::hasClaimed>()
        .Methods<&HeroTrackPanel::PreviousPage, &HeroTrackPanel::NextPage>()
        .Methods<&HeroTrackPanel::Claim, &HeroTrackPanel::ClaimBonus>();
}
