#pragma once

#include "engine/base/services.h"
#include "game/save/payload.h"

#include <functional>
#include <map>

class SaveStore;

// A value in memory that stands for a key of the save, until it is released. The game doesn't care, but a Stage does: when
// a game ends, it tells what was changed and not saved.
struct HeldValue {
    const SaveStore* save;
    std::string key;
    std::function<std::string()> bytes;
    std::string before;  // when the game had started, or when the value was read later

    template <class T>
    static void Hold(const std::string& key, const T& value) {
        if (all) (*all)[&value] = {&Service<SaveStore>(), key, [&value] { return ToBytes(value); }, ToBytes(value)};
    }
    static void Release(const void* value) {
        if (all) all->erase(value);
    }
    static inline std::map<const void*, HeldValue>* all = nullptr;  // of all games; only a Stage has this list
};
