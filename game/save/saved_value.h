#pragma once

#include "game/save/held_value.h"
#include "game/save/save_store.h"

// A value that lives under its own key in the save: read when it is first needed, written when it is set.
//     SavedValue<int> launches{"launches"};
//     launches = launches + 1;
// Collections change in place, and then want a Save:
//     SavedSet<std::string> shown{"shown_notices"};
//     shown.Value().insert(id);
//     shown.Save();
template <class T>
class SavedValue {
public:
    explicit SavedValue(std::string key, T byDefault = {}) : key(std::move(key)), value(std::move(byDefault)) {}
    ~SavedValue() { HeldValue::Release(&value); }

    const std::string key;
    bool autoSave = true;  // false, before it is first read: changes may wait for Save

    T& Value() {
        Load();
        return value;
    }
    const T& Value() const {
        Load();
        return value;
    }
    operator const T&() const { return Value(); }
    SavedValue& operator=(T newValue) {
        Value() = std::move(newValue);
        if (autoSave) Save();
        return *this;
    }

    void Save() { SaveStore::Save(key, Value()); }
    void Load(bool force = false) const {
        if (std::exchange(loaded, true) && !force) return;
        if (auto stored = SaveStore::TryLoad<T>(key)) value = std::move(*stored);
        if (autoSave && !Scalar<T>) HeldValue::Hold(key, value);  // a number is saved whenever it is set
    }
    void SetDefault(T byDefault) {  // reads again; counts when nothing is saved
        value = std::move(byDefault);
        Load(true);
    }

private:
    mutable T value;
    mutable bool loaded = false;
};

template <class T>
using SavedList = SavedValue<std::vector<T>>;
template <class T>
using SavedSet = SavedValue<std::set<T>>;
template <class K, class V>
using SavedDictionary = SavedValue<OrderedMap<K, V>>;
