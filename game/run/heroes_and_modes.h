#pragma once

#include <vector>

// Who plays, and how.

// Tables, saves and prefabs number the heroes, and so does the code.
namespace HeroId {
enum : int { Squire = 1, Lamplighter, Smith, Stargazer, Jester };
}
constexpr int heroCount = HeroId::Jester;

// Three modes play the chapters, each harder than the one before; endless play mixes them.
enum class GameMode { Adventure, Endless, Hard, Heroic };
constexpr GameMode chapterModes[] = {GameMode::Adventure, GameMode::Hard, GameMode::Heroic};

template <class T>
T ForMode(const std::vector<T>& oneForEachMode, GameMode mode) {  // nothing where a newer table has too few
    const auto place = static_cast<std::size_t>(mode);
    return place < oneForEachMode.size() ? oneForEachMode[place] : T();
}
