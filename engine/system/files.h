#pragma once

#include <optional>
#include <string>

// Whole files, as bytes.

std::optional<std::string> ReadFile(
    const std::string& path);  // none when it is not there; throws when it can't be read

// Makes its folders, too. Whatever happens meanwhile, the whole old or the whole new file is there. Throws when the
// new one could not be written.
void WriteFile(const std::string& path, std::string_view content);
