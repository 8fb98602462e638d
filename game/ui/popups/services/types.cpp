#include "game/ui/popups/services/ad_banner.h"
#include "game/ui/popups/services/ad_show.h"
#include "game/ui/popups/services/score_panels.h"
#include "game/ui/popups/services/share_panel.h"

void RegisterServicePanels(Types& types) {
    types.Add<ShowRow>().Fields<&ShowRow::figure>();
    types.Add<AdShow>()
        .Fields<&AdShow::number, &AdShow::seconds, &AdShow::share, &AdShow::hasPrize>()
        .Methods<&AdShow::Close, &AdShow::PlaySound>();
    types.Add<AdBanner>().Fields<&AdBanner::number, &AdBanner::figure>().Methods<&AdBanner::Tap, &AdBanner::Close>();
    types.Add<ScoreLine>().Fields<&ScoreLine::name, &ScoreLine::score>();
    types.Add<ScoresPanel, BasePanel>().Fields<&ScoresPanel::period, &ScoresPanel::lines>();
    types.Add<AwardLine>().Fields<&AwardLine::name, &AwardLine::about, &AwardLine::isWon>();
    types.Add<AwardsPanel, BasePanel>().Fields<&AwardsPanel::awards>();
    types.Add<SharePanel, BasePanel>()
        .Fields<&SharePanel::kept, &SharePanel::text>()
        .Methods<&SharePanel::KeepPicture, &SharePanel::CopyText>();
}
