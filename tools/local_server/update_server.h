#pragma once

#include "tools/local_server/local_server.h"

// New data for the game: the list of versions and their packages, which lie in the folder "update" of the server. And the
// offer of a new program, in update_offer.json.
LocalServer::Part ServeUpdates(const std::string& folder);
