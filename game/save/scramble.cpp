#include "game/save/scramble.h"

#include <array>
#include <cstdint>

// Characters are exchanged by a fixed table, one to six times, depending on their position.

constexpr int mostSteps = 6;

namespace {
// Exchanges the `size` characters from `first` on with each other.
template <int size, int first>
struct Table {
    using Steps = std::array<std::array<std::uint8_t, size>, mostSteps + 1>;
    Steps forth{}, back{};  // the result of 0, 1, 2 ... steps

    constexpr Table(int factor, int shift) {  // the factor and `size` have no common divisor
        for (int i = 0; i < size; ++i) forth[0][i] = back[0][i] = static_cast<std::uint8_t>(i);
        for (int step = 1; step <= mostSteps; ++step)
            for (int i = 0; i < size; ++i) {
                const int other = (forth[step - 1][i] * factor + shift) % size;
                forth[step][i] = static_cast<std::uint8_t>(other);
                back[step][other] = static_cast<std::uint8_t>(i);
            }
    }
    static constexpr char Apply(const Steps& steps, int count, char character) {
        const int place = static_cast<std::uint8_t>(character) - first;
        return place < 0 || place >= size ? character : static_cast<char>(steps[count][place] + first);
    }
};
}

// Players' files depend on these.
constexpr Table<256, 0> allBytes(167, 91);
constexpr Table<94, '!'> visible(35, 17);
constexpr Table<75, '0'> inArchives(31, 8);
constexpr std::string_view inKeys = "0123456789_abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
constexpr std::string_view inNames = "1_398470625nwzkvuyqospbhfjxiemgcatldrNWZKVUYQOSPBHFJXIEMGCATLDR";

constexpr auto stepsAt = [] {  // they repeat after 60 positions
    std::array<std::uint8_t, 60> steps{};
    for (int i = 0; i < 60; ++i)
        for (int divisor = 1; divisor <= mostSteps; ++divisor)
            if (i % divisor == 0) steps[i] = static_cast<std::uint8_t>(mostSteps + 1 - divisor);
    return steps;
}();

template <class Table>
static std::string ApplyAll(const Table& table, const typename Table::Steps& steps, std::string_view bytes) {
    std::string result(bytes);
    for (std::size_t i = 0; i < result.size(); ++i) result[i] = table.Apply(steps, stepsAt[i % 60], result[i]);
    return result;
}

std::string Scramble(std::string_view bytes) { return ApplyAll(allBytes, allBytes.forth, bytes); }
std::string Unscramble(std::string_view bytes) { return ApplyAll(allBytes, allBytes.back, bytes); }

char ScrambleTextChar(char character, std::size_t position) {
    return visible.Apply(visible.forth, stepsAt[position % 60], character);
}

char DecodeDownloaded(char character, std::size_t position) {
    return visible.Apply(visible.back, stepsAt[position % 60], character);
}

static std::string Exchange(std::string text, std::string_view from, std::string_view to) {
    for (char& each : text)
        if (const std::size_t place = from.find(each); place != from.npos) each = to[place];
    return text;
}

std::string FileNameForKey(std::string key) { return Exchange(std::move(key), inKeys, inNames); }
std::string KeyForFileName(std::string name) { return Exchange(std::move(name), inNames, inKeys); }

std::string ArchivedNameForKey(std::string key) {
    for (char& each : key) each = inArchives.Apply(inArchives.forth, 1, each);
    return key;
}
std::string KeyForArchivedName(std::string name) {
    for (char& each : name) each = inArchives.Apply(inArchives.back, 1, each);
    return name;
}
