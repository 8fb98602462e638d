#include "engine/ui/controls.h"
#include "game/screens/battle_hud.h"
#include "game/screens/gallery.h"
#include "game/screens/home/home_screen.h"
#include "game/screens/launch_screen.h"

void RegisterScreens(Types& types) {
    types.Add<VersionRecord>().Fields<&VersionRecord::version, &VersionRecord::message, &VersionRecord::address>();
    types.Add<LaunchScreen>()
        .Fields<&LaunchScreen::nextScene, &LaunchScreen::fillSpeed, &LaunchScreen::versionRecord, &LaunchScreen::phase,
                &LaunchScreen::progress, &LaunchScreen::percent, &LaunchScreen::isBoardSeen, &LaunchScreen::canSkip,
                &LaunchScreen::received, &LaunchScreen::whole>()
        .Methods<&LaunchScreen::OnSkipPressed, &LaunchScreen::StartDownload, &LaunchScreen::ShowDownloadOffer,
                 &LaunchScreen::ShowUpdatePrompt>();
    types.Add<HomeScreen>().Fields<&HomeScreen::page, &HomeScreen::barsHidden>();
    types.Add<Gallery>().Fields<&Gallery::page>().Methods<&Gallery::OpenChest, &Gallery::TakeOffer>();
    types.Add<BattleHud, Screen>()
        .Fields<&BattleHud::healthBar, &BattleHud::roomBar, &BattleHud::healthText, &BattleHud::roomText,
                &BattleHud::coinText, &BattleHud::levelText, &BattleHud::expBar, &BattleHud::bossGroup,
                &BattleHud::bossBar, &BattleHud::bossTrailBar, &BattleHud::statuses, &BattleHud::notice>()
        .Fields<&BattleHud::modifiers, &BattleHud::noticeTitle, &BattleHud::noticeText, &BattleHud::isOnBrightFloor>()
        .Methods<&BattleHud::Pause>();
}
