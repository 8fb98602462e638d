#pragma once

#include <string>

// Where the player's files lie. A relative path would be another folder wherever the game is started from, so none counts.

std::string HomeFolder();  // HOME, or what the system has for this user; empty when it has nothing

// As a variable like XDG_DATA_HOME has it; otherwise this one.
std::string UserFolder(const char* variable, const std::string& otherwise);
