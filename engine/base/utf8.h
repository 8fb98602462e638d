#pragma once

#include <cstdint>
#include <string>

// Adds a UTF-16 unit to UTF-8 text: JSON escapes signs in these. The second half of a sign joins the first, which stands at
// the end of the text already.
void AppendUnit(std::string& text, std::uint32_t unit);
