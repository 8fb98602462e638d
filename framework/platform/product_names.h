#pragma once

#include <string_view>
#include <utility>
#include <vector>

namespace Brindlekit {

// What the publisher's reports call each machine, by its hardware identifier.
extern const std::vector<std::pair<std::string_view, std::string_view>> productNames;

}
