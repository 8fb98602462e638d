#pragma once

#include "engine/base/ordered_map.h"

#include <cstdint>
#include <string>

// Several files as one text: content by name.
using ArchivedFiles = OrderedMap<std::string, std::string>;

std::string PackFiles(const ArchivedFiles& files);
ArchivedFiles UnpackFiles(std::string_view archive);  // throws when it is damaged

// One changed byte always gives another sum, and zeros never give 0.
std::uint32_t Checksum(std::string_view bytes);
