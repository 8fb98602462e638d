#include "engine/base/utf8.h"

#include <charconv>
#include <stdexcept>

char32_t NextLetter(std::string_view text, std::size_t& at) {
    const auto byte = [&](std::size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0; };
    const unsigned first = byte(at);
    const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
    char32_t code = more ? first & (0x3F >> more) : first;
    for (int i = 1; i <= more; ++i) {
        if ((byte(at + i) & 0xC0) != 0x80) return ++at, 0xFFFD;
        code = code << 6 | (byte(at + i) & 0x3F);
    }
    at += more + 1;
    return code;
}

// Takes the first half of a character off the end of the text, and returns it; 0: there is none.
static std::uint32_t TakeHighHalf(std::string& text) {
    const std::size_t size = text.size();
    if (size < 3 || text[size - 3] != '\xED' || (text[size - 2] & 0xF0) != 0xA0) return 0;
    const std::uint32_t unit = 0xD000u | (text[size - 2] & 0x3Fu) << 6 | (text[size - 1] & 0x3Fu);
    text.resize(size - 3);
    return unit;
}

void AppendUnit(std::string& text, std::uint32_t unit) {
    std::uint32_t sign = unit;
    if (unit >= 0xDC00 && unit <= 0xDFFF)
        if (const std::uint32_t high = TakeHighHalf(text)) sign = 0x10000 + ((high - 0xD800) << 10) + (unit - 0xDC00);
    if (sign < 0x80) {
        text += static_cast<char>(sign);
        return;
    }
    const int more = sign < 0x800 ? 1 : sign < 0x10000 ? 2 : 3;
    text += static_cast<char>((0xFF00 >> (more + 1) & 0xFF) | sign >> 6 * more);
    for (int i = more - 1; i >= 0; --i) text += static_cast<char>(0x80 | (sign >> 6 * i & 0x3F));
}

std::uint32_t ReadUnit(std::string_view text, std::size_t& at) {
    std::uint32_t unit = 0;
    const std::string_view digits = text.substr(at + 1, 4);
    const char* end = digits.data() + digits.size();
    if (digits.size() < 4 || std::from_chars(digits.data(), end, unit, 16).ptr != end)
        throw std::invalid_argument("the JSON has an escape without its four digits");
    at += 4;
    return unit;
}
