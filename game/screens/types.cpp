#include "engine/ui/controls.h"
#include "game/screens/battle_hud.h"
#include "game/screens/gallery.h"
#include "game/screens/home/home_screen.h"

void RegisterScreens(Types& types) {
    types.Add<HomeScreen>().Fields<&HomeScreen::page, &HomeScreen::barsHidden>();
    types.Add<Gallery>().Fields<&Gallery::page>().Methods<&Gallery::OpenChest, &Gallery::TakeOffer>();
    types.Add<BattleHud, Screen>()
        .Fields<&BattleHud::healthBar, &BattleHud::roomBar, &BattleHud::healthText, &BattleHud::roomText,
                &BattleHud::coinText, &BattleHud::levelText, &BattleHud::expBar, &BattleHud::bossGroup,
                &BattleHud::bossBar, &BattleHud::bossTrailBar, &BattleHud::statuses, &BattleHud::notice>()
        .Fields<&BattleHud::modifiers, &BattleHud::noticeTitle, &BattleHud::noticeText, &BattleHud::isOnBrightFloor>()
        .Methods<&BattleHud::Pause>();
}
