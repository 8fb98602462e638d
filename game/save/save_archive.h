#pragma once

#include "engine/base/ordered_map.h"

#include <string>

// Several files as one text: content by name.
using ArchivedFiles = OrderedMap<std::string, std::string>;

std::string PackFiles(const ArchivedFiles& files);
ArchivedFiles UnpackFiles(std::string_view archive);  // throws when it is damaged
