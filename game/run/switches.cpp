#include "game/framework/app_bootstrap.h"
#include "game/online/switches/config_switches.h"
#include "game/online/switches/names.h"
#include "game/run/game_root.h"

// What the server's switches mean to the game.
bool GameRoot::GetSwitch() { return ConfigSwitches::IsVersionSwitchOn(); }
bool GameRoot::IsVersionSwitchOn() { return ConfigSwitches::IsVersionAtLeastSwitch(); }
bool GameRoot::GetConditionValue() { return ConfigSwitches::Get<bool>(Switches::withoutJester); }
bool GameRoot::IsConditionReached() {
    return ConfigSwitches::Get<int>(Switches::linksVersion) >= AppBootstrap::GetVersionCode();
}
std::string GameRoot::GetConditionText(const std::string& name) { return ConfigSwitches::Get<std::string>(name); }
bool GameRoot::IsSwitchOn() { return ConfigSwitches::Get<int>(Switches::monthCardSale) == 1; }
