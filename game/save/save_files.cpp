#include "game/save/save_files.h"
#include "game/save/scramble.h"

#include <fmt/format.h>

#include <algorithm>
#include <sstream>

// A value's file: its length, the value, and a checksum of the value.
using Length = std::int32_t;

std::string JoinKeys(const std::set<std::string>& keys) {
    return fmt::format("{}", fmt::join(keys, std::string(1, keySeparator)));
}

std::set<std::string> KeysIn(const std::string& indexText) {
    std::set<std::string> keys;
    std::istringstream text(indexText);
    for (std::string key; std::getline(text, key, keySeparator);)
        if (IsKey(key)) keys.insert(key);
    return keys;
}

bool HasRefused(const std::string& text) {
    return text.find_first_of(std::string_view("\0/|:;<=>?@[\\]^`\"*", 17)) != text.npos;
}

bool IsKey(const std::string& key) { return !key.empty() && key[0] != '.' && !HasRefused(key); }

std::string ToFile(std::string_view bytes) {
    const std::string value = Scramble(bytes);
    return ToBytes(static_cast<Length>(bytes.size())) + value + ToBytes(Checksum(value));
}

std::optional<std::string> FromFile(const std::string& content) {
    constexpr std::size_t start = sizeof(Length), end = sizeof(std::uint32_t);
    if (content.size() < start) return {};
    if (content.size() >= start + end) {
        const std::string value = content.substr(start, content.size() - start - end);
        if (content.ends_with(ToBytes(Checksum(value)))) return Unscramble(value);
    }
    const auto length = WholeNumber<Length>(content);  // all there is to go by in the files of older games
    if (content.size() != start + std::max(length, 0)) return {};
    return Unscramble(content.substr(start));
}

ArchivedFiles FilesOf(const SavedValues& values, std::set<std::string> missing) {
    ArchivedFiles files;
    std::set<std::string>& keys = missing;
    for (const auto& [key, bytes] : values) {
        files[FileNameForKey(key)] = ToFile(bytes);
        keys.insert(key);
    }
    if (!keys.empty()) files[indexName] = JoinKeys(keys);
    return files;
}
