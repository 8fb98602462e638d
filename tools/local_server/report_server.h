#pragma once

#include "tools/local_server/local_server.h"

// The servers that count: how the game is used (reports/...), and where it was found (tracker/...). Each record goes into a
// file of its own, by user and time, so one that comes twice is there once. What signed queries get stands in
// query_answers.json, by their key.
LocalServer::Part ServeReports(const std::string& folder);

using Records = std::vector<Brindlekit::Json>;
Records ReadReports(const std::string& folder);  // of all users, oldest first
