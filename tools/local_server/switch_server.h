#pragma once

#include "tools/local_server/local_server.h"

// What the game's server switches and prices, whom it knows, and a newer ad configuration. All of it stands in switches.json
// and ads.json of the server's folder, and may change while the game runs.
LocalServer::Part ServeSwitches(const std::string& folder);
