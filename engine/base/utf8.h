#pragma once

#include <cstdint>
#include <string>
#include <string_view>

char32_t NextLetter(std::string_view text, std::size_t& at);  // of UTF-8; a broken byte counts for itself

// Adds a UTF-16 unit to UTF-8 text: JSON escapes signs in these. The second half of a sign joins the first, which stands at
// the end of the text already.
void AppendUnit(std::string& text, std::uint32_t unit);

// The unit that "\u00e9" stands for, when at is the place of its u; then that of its last digit. Throws without four digits.
std::uint32_t ReadUnit(std::string_view text, std::size_t& at);
