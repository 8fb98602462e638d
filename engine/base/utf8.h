#pragma once

#include <cstdint>
#include <string>
#include <string_view>

char32_t NextLetter(std::string_view text, std::size_t& at);  // of UTF-8; a broken byte counts for itself

// Adds a UTF-16 unit to UTF-8 text: JSON escapes characters in these. The second half of a character joins the first, which
// stands at the end of the text already.
void AppendUnit(std::string& text, std::uint32_t unit);

// Reads the four digits of an escape like "\u00e9". `at` is the place of its u, and then that of its last digit. Throws when
// there are fewer.
std::uint32_t ReadUnit(std::string_view text, std::size_t& at);
