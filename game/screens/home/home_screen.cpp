#include "game/screens/home/home_screen.h"
#include "game/framework/event_bus.h"
#include "game/ui/names.h"

void HomeScreen::Awake() {
    EventBus::Listen(this, Events::openPage, [this](HomePage wanted) { page = static_cast<int>(wanted); });
    EventBus::Listen(this, Events::menuHidden, [this](bool hidden) {
        fullViews += hidden ? 1 : -1;
        barsHidden = fullViews > 0;
    });
}
