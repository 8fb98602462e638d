#pragma once

#include "engine/base/value.h"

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
template <class T>
std::vector<T> ReadList(const Value& from, const std::string& name, const Place& at) {
    const auto* lists = from.Get<Value::Map>();
    if (!lists) ThrowBadData("expected a map");
    std::vector<T> items;
    if (const Value* list = lists->Find(name)) Read(*list, items, {name, &at});
    return items;
}

template <class Items>
void Read(const Value& from, SerializableCollection<Items>& to, const Place& at) {
    auto items = ReadList<typename Items::value_type>(from, "items", at);
    to.items = Items(std::make_move_iterator(items.begin()), std::make_move_iterator(items.end()));
}

template <class K, class V>
void Read(const Value& from, SerializableMap<OrderedMap<K, V>>& to, const Place& at) {
    const auto keys = ReadList<K>(from, "keys", at);
    auto values = ReadList<V>(from, "values", at);
    to.map.Clear();
    for (std::size_t i = 0; i < std::min(keys.size(), values.size()); ++i) to.map[keys[i]] = std::move(values[i]);
}
