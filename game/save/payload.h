#pragma once

#include "engine/base/type.h"
#include "game/save/serializable.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <map>
#include <set>

// The bytes of a saved value: a number in its own width, text as it is, everything else as JSON. A whole number may become
// a longer one. What else was saved as one type and is read as another gives wrong values, so it needs a new key.

using SavedValues = std::map<std::string, std::string>;  // by key

static_assert(std::endian::native == std::endian::little);

// Numbers that are saved as they lie in memory, which is the shortest form. An empty one counts as nothing saved.
template <Scalar T>
struct Array : std::vector<T> {
    using std::vector<T>::vector;
};

template <class T>
std::string ToJson(const T& value) {
    Json json;
    Write(json, value);
    return json.text;
}
template <class T>
T& ReadJson(const std::string& text, T&& to, const Place& at = {"saved value"}) {
    const Value from = ParseJson(text);
    if (!from.Get<Value::Map>()) ThrowBadData("expected a map");
    Read(from, to, at);
    return to;
}

template <class T>
std::string ToBytes(const T& value) {
    if constexpr (std::same_as<T, std::string>) return value;
    else if constexpr (std::same_as<T, std::int8_t>) return ToBytes<std::int16_t>(value);
    else if constexpr (Scalar<T>) return {reinterpret_cast<const char*>(&value), sizeof(T)};
    else return ToJson(value);
}
template <class T>
std::string ToBytes(const Array<T>& numbers) {
    return {reinterpret_cast<const char*>(numbers.data()), numbers.size() * sizeof(T)};
}
template <class T>
std::string ToBytes(const std::vector<T>& items) {
    return ToJson(SerializableCollection<const std::vector<T>&>{items});
}
template <class T>
std::string ToBytes(const std::set<T>& items) {
    return ToJson(SerializableCollection<const std::set<T>&>{items});
}
template <class K, class V>
std::string ToBytes(const OrderedMap<K, V>& map) {
    return ToJson(SerializableMap<const OrderedMap<K, V>&>{map});
}

// From a shorter one, too: 1, 2 or 4 bytes.
template <std::integral T>
T WholeNumber(std::string bytes) {
    if (bytes.size() < sizeof(T) && std::has_single_bit(bytes.size()))
        bytes.resize(sizeof(T), std::is_signed_v<T> && bytes.back() < 0 ? -1 : 0);
    if (bytes.size() < sizeof(T)) ThrowBadData("too short for a number");
    T number;
    std::memcpy(&number, bytes.data(), sizeof(T));
    return number;
}

// Throws when the bytes are no such value, and leaves it as it was. Fields of a record that were not saved keep theirs.
template <class T>
void FromBytes(const std::string& bytes, T& to, const Place& at = {}) {
    if constexpr (std::same_as<T, std::string>) to = bytes;
    else if constexpr (std::same_as<T, bool>) to = bytes.at(0) != 0;
    else if constexpr (std::is_enum_v<T>) Read(WholeNumber<std::underlying_type_t<T>>(bytes), to, at);
    else if constexpr (std::integral<T>) to = CheckRange(WholeNumber<T>(bytes));
    else if constexpr (Scalar<T>) {
        if (bytes.size() < sizeof(T)) ThrowBadData("too short for a number");
        std::memcpy(&to, bytes.data(), sizeof(T));
    } else ReadJson(bytes, to, at);
}
template <class T>
void FromBytes(const std::string& bytes, Array<T>& to, const Place&) {
    to.resize(bytes.size() / sizeof(T));
    std::copy_n(bytes.data(), to.size() * sizeof(T), reinterpret_cast<char*>(to.data()));
}
template <class T>
void FromBytes(const std::string& bytes, std::vector<T>& to, const Place& at) {
    to = ReadJson(bytes, SerializableCollection<std::vector<T>>(), at).items;
}
template <class T>
void FromBytes(const std::string& bytes, std::set<T>& to, const Place& at) {
    to = ReadJson(bytes, SerializableCollection<std::set<T>>(), at).items;
}
template <class K, class V>
void FromBytes(const std::string& bytes, OrderedMap<K, V>& to, const Place& at) {
    to = ReadJson(bytes, SerializableMap<OrderedMap<K, V>>(), at).map;
}
