#pragma once

#include "game/save/save_store.h"

// A key and its value, in memory only. With a text as the key it can be saved and loaded, but only on request:
//     KeyedValue<std::string, int> coins{"coins"};
//     Shortcuts::Load(coins);
//     coins.value += 5;
//     Shortcuts::Save(coins);
template <class K, class V>
struct KeyedValue {
    K key;
    V value{};
};

// Short ways to saved values, texts and maps.
class Shortcuts {
public:
    template <class V>
    static bool Load(KeyedValue<std::string, V>& holder) {  // false when nothing is saved; then it keeps its value
        auto stored = SaveStore::TryLoad<V>(holder.key);
        if (stored) holder.value = std::move(*stored);
        return stored.has_value();
    }
    template <class V>
    static void Save(const KeyedValue<std::string, V>& holder) {
        SaveStore::Save(holder.key, holder.value);
    }
    template <class V>
    static void Delete(const KeyedValue<std::string, V>& holder) {
        SaveStore::Delete(holder.key);
    }

    // The text of a table cell as a value; when it is none, the default of its type.
    template <class T>
    static T Parse(const std::string& text) {
        if (text.empty()) return {};
        try {
            return Value(text).As<T>();
        } catch (const std::exception&) {
            return {};
        }
    }

    template <class K, class V>
    static V GetOrDefault(const OrderedMap<K, V>& map, const std::type_identity_t<K>& key) {
        const V* found = map.Find(key);
        return found ? *found : V{};
    }
    template <class K, class V>
    static bool TryAdd(OrderedMap<K, V>& map, const std::type_identity_t<K>& key,
                       std::type_identity_t<V> value) {  // false when the key is there already
        const bool isNew = !map.Find(key);
        if (isNew) map[key] = std::move(value);
        return isNew;
    }
    template <class K, class V>
    static bool SetIfChanged(OrderedMap<K, V>& map, const std::type_identity_t<K>& key,
                             std::type_identity_t<V> value) {  // false when it had this value
        const V* found = map.Find(key);
        const bool changed = !found || !(*found == value);
        if (changed) map[key] = std::move(value);
        return changed;
    }
};
