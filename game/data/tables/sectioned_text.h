#pragma once

#include "engine/base/value.h"

// Plain text settings, read into a map of sections:
//     europe                 a section
//     countries=DE, FR, IT   a key and its value, both as they stand; a later one replaces an earlier one
//     # a line with such a sign anywhere is a remark
struct SectionedText {
    static Value Parse(const std::string& text);
};
