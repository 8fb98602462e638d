#include "game/screens/home/home_screen.h"
#include "game/screens/home/side_card.h"
#include "game/screens/home/startup_chain.h"

void RegisterHome(Types& types) {
    types.Add<HomeScreen>()
        .Fields<&HomeScreen::page, &HomeScreen::barsHidden, &HomeScreen::levelRewards, &HomeScreen::tabs>()
        .Methods<&HomeScreen::SelectPage, &HomeScreen::OpenShop, &HomeScreen::OpenCounterPanel,
                 &HomeScreen::EndUnlock>();
    types.Add<HomeTabButton>()
        .Fields<&HomeTabButton::isLocked, &HomeTabButton::isOpening>()
        .Fields<&HomeTabButton::isShaking, &HomeTabButton::marker>();
    types.Add<StartupChain>();
    types.Add<SideCard>()
        .Fields<&SideCard::kind, &SideCard::isShown, &SideCard::badge, &SideCard::isNew, &SideCard::shakes>()
        .Fields<&SideCard::number, &SideCard::left>()
        .Methods<&SideCard::Open>();
}
