#pragma once

#include <map>
#include <string>

// For tests: texts that count in the place of assets, by their paths.
inline std::map<std::string, std::string> ownFiles;
