#pragma once

#include "engine/base/log.h"
#include "engine/base/value.h"

#include <optional>

// How collections stand in a save: as JSON that names its lists. So an empty one differs from nothing saved, and the
// keys of a map may be of any type.

template <class Items>  // a vector or a set
struct SerializableCollection {
    Items items;
};

template <class Map>
struct SerializableMap {
    Map map;
};

template <class Items>
void Write(Json& to, const SerializableCollection<Items>& from) {
    to.text += R"({"items":[)";
    const char* comma = "";
    for (const auto& item : from.items) {
        to.text += std::exchange(comma, ",");
        Write(to, item);
    }
    to.text += "]}";
}

template <class Map>
void Write(Json& to, const SerializableMap<Map>& from) {
    Json values;
    to.text += R"({"keys":[)";
    for (const auto& [key, value] : from.map) {
        if (!values.text.empty()) to.text += ',', values.text += ',';
        Write(to, key);
        Write(values, value);
    }
    to.text += R"(],"values":[)" + values.text + "]}";
}

// One of the lists; one that is missing counts as empty.
inline const Value::List& ListIn(const Value& from, const std::string& name) {
    static const Value::List none;
    const auto* lists = from.Get<Value::Map>();
    if (!lists) ThrowBadData("expected a map");
    const Value* list = lists->Find(name);
    if (!list) return none;
    if (!list->Get<Value::List>()) ThrowBadData("expected a list");
    return *list->Get<Value::List>();
}

// An item that makes no sense any more is logged and left out, and costs none of the others.
template <class T>
std::optional<T> ReadItem(const Value& from, std::size_t index, const Place& at) {
    const Place here{std::to_string(index), &at};
    T item{};
    return Guard(nullptr, here.Text(), [&] { Read(from, item, here); }) ? std::optional(std::move(item)) : std::nullopt;
}

template <class Items>
void Read(const Value& from, SerializableCollection<Items>& to, const Place& at) {
    const Value::List& items = ListIn(from, "items");
    to.items.clear();
    for (std::size_t i = 0; i < items.size(); ++i)
        if (auto item = ReadItem<typename Items::value_type>(items[i], i, at))
            to.items.insert(to.items.end(), std::move(*item));
}

template <class K, class V>
void Read(const Value& from, SerializableMap<OrderedMap<K, V>>& to, const Place& at) {
    const Value::List &keys = ListIn(from, "keys"), &values = ListIn(from, "values");
    to.map.Clear();
    for (std::size_t i = 0; i < std::min(keys.size(), values.size()); ++i) {
        const auto key = ReadItem<K>(keys[i], i, at);
        auto value = ReadItem<V>(values[i], i, at);
        if (key && value) to.map[*key] = std::move(*value);
    }
}
