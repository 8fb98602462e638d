#pragma once

#include <optional>
#include <string>

namespace Brindlekit {

std::optional<std::string> ReadWhole(const std::string& file);  // none when it isn't there or can't be read

// The whole old or the whole new file is there, whatever happens meanwhile. Makes its folder, too. Throws when it can't.
void WriteWhole(const std::string& file, const std::string& content);

}
