#include "game/online/server/json_node.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <random>
#include <stdexcept>

// Whole numbers and others, with blanks around them and a sign.
template <class Number>
static std::optional<Number> ReadNumber(const std::string& text) {
    try {
        const Number number = Value(text).As<Number>();
        if (std::isfinite(static_cast<double>(number))) return number;
    } catch (const std::exception&) {  // it is none
    }
    return {};
}

static std::optional<bool> ReadFlag(std::string text) {
    constexpr auto blanks = " \t\n\v\f\r";  // around it
    text.erase(text.find_last_not_of(blanks) + 1);
    text.erase(0, text.find_first_not_of(blanks));
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
    return text == "true" ? std::optional(true) : text == "false" ? std::optional(false) : std::nullopt;
}

static std::string DigitsOf(double number) { return fmt::format("{:.15G}", number); }

// Without its fraction, or the nearest that there is.
template <class Whole>
static Whole Truncate(double number) {
    using Limits = std::numeric_limits<Whole>;
    if (std::isnan(number)) return 0;
    if (number >= static_cast<double>(Limits::max())) return Limits::max();
    return number <= static_cast<double>(Limits::min()) ? Limits::min() : static_cast<Whole>(number);
}

JsonRef JsonNode::FromString(std::string text) { return std::make_shared<JsonString>(std::move(text)); }
JsonRef JsonNode::FromDouble(double number) { return std::make_shared<JsonNumber>(number); }
JsonRef JsonNode::FromBool(bool flag) { return std::make_shared<JsonBool>(flag); }

bool JsonNode::CountsAsNull(const JsonRef& node) {
    return !node || node->IsNull() || node->GetKind() == JsonNodeKind::Pending;
}
std::optional<std::string> JsonNode::TextOf(const JsonRef& node) {
    return CountsAsNull(node) ? std::nullopt : std::optional(node->GetText());
}

bool JsonNode::Equal(const JsonRef& one, const JsonRef& other) {
    if (one == other) return true;
    return CountsAsNull(one) ? CountsAsNull(other) : one->Equals(other);
}
bool JsonNode::Equal(const JsonRef& one, const Value& plain) {
    return CountsAsNull(one) ? plain.IsNull() : one->Equals(plain);
}

double JsonNode::GetDouble() { return ReadNumber<double>(GetText()).value_or(0); }
void JsonNode::SetDouble(double number) { SetText(DigitsOf(number)); }
std::int32_t JsonNode::GetInt() { return Truncate<std::int32_t>(GetDouble()); }
std::int64_t JsonNode::GetLong() { return ReadNumber<std::int64_t>(GetText()).value_or(0); }
bool JsonNode::GetBool() {
    const std::string text = GetText();
    return ReadFlag(text).value_or(!text.empty());
}

std::string JsonNumber::GetText() { return DigitsOf(number); }
void JsonNumber::SetText(const std::string& text) { number = ReadNumber<double>(text).value_or(number); }
std::int64_t JsonNumber::GetLong() { return Truncate<std::int64_t>(number); }
bool JsonNumber::Equals(const Value& plain) {
    if (const auto* whole = plain.Get<std::int64_t>()) return static_cast<double>(*whole) == number;
    return plain.Get<double>() && *plain.Get<double>() == number;
}

void JsonBool::SetText(const std::string& text) { flag = ReadFlag(text).value_or(flag); }

const JsonRef& JsonNull::Shared() {
    static const JsonRef shared(new JsonNull);
    return shared;
}

// Walks.
JsonNode::Enumerator JsonNode::GetEnumerator() { return {}; }
JsonNode::Enumerator JsonContainer::GetEnumerator() {
    return Enumerator(std::static_pointer_cast<JsonContainer>(shared_from_this()));
}

JsonNode::Enumerator::Enumerator(std::shared_ptr<JsonContainer> over)
    : container(std::move(over)),
      edition(container->edition) {}

const JsonPair& JsonNode::Enumerator::operator*() const {
    if (edition != container->edition) throw std::logic_error("JSON has changed while somebody walked it");
    return container->entries.at(at);
}
JsonNode::Enumerator& JsonNode::Enumerator::operator++() {
    **this;
    return ++at, *this;
}
bool JsonNode::Enumerator::operator==(std::default_sentinel_t) const {
    return !container || (edition == container->edition && at == container->entries.size());
}

std::vector<JsonRef> JsonNode::GetChildren() {
    std::vector<JsonRef> children;
    for (const JsonRef& each : Values()) children.push_back(each);
    return children;
}

// Entries.
static const JsonRef& Stored(const JsonRef& node) { return JsonNode::CountsAsNull(node) ? JsonNull::Shared() : node; }

void JsonContainer::Add(const std::string& key, const JsonRef& node) {
    entries.emplace_back(key, Stored(node));
    ++edition;
}
void JsonContainer::Put(std::size_t index, const JsonRef& node) {
    entries[index].second = Stored(node);
    ++edition;
}
JsonRef JsonContainer::Take(std::size_t index) {
    const auto place = entries.begin() + static_cast<std::ptrdiff_t>(index);
    const JsonRef node = std::move(place->second);
    entries.erase(place);
    return ++edition, node;
}

JsonRef JsonArray::GetAt(int index) {
    return Has(index) ? entries[index].second : std::make_shared<JsonPendingNode>(shared_from_this());
}
void JsonArray::SetAt(int index, const JsonRef& node) { Has(index) ? Put(index, node) : Add("", node); }
JsonRef JsonArray::RemoveAt(int index) { return Has(index) ? Take(index) : nullptr; }
JsonRef JsonArray::RemoveNode(const JsonRef& node) {
    const auto place = std::ranges::find_if(entries, [&](const JsonPair& each) { return each.second->Equals(node); });
    if (place != entries.end()) Take(place - entries.begin());
    return node;
}

// 36 characters, as such ids are written everywhere.
static std::string MakeUpKey() {
    std::random_device chance;  // not that of the game, which stays the same for a seed
    const auto word = [&] { return chance() & 0xFFFF; };
    return fmt::format("{:04x}{:04x}-{:04x}-4{:03x}-{:04x}-{:04x}{:04x}{:04x}", word(), word(), word(), word() >> 4,
                       0x8000 | word() >> 2, word(), word(), word());
}

JsonRef JsonObject::GetAt(int index) { return Has(index) ? entries[index].second : nullptr; }
void JsonObject::SetAt(int index, const JsonRef& node) {
    if (Has(index)) Put(index, node);
}
JsonRef JsonObject::GetByKey(const std::string& key) {
    const auto place = places.find(key);
    if (place == places.end()) return std::make_shared<JsonPendingNode>(shared_from_this(), key);
    return entries[place->second].second;
}
void JsonObject::SetByKey(const std::string& key, const JsonRef& node) {
    const auto [place, isNew] = places.try_emplace(key, entries.size());
    isNew ? Add(key, node) : Put(place->second, node);
}
void JsonObject::AddWithKey(const std::string& key, const JsonRef& node) {
    SetByKey(key.empty() ? MakeUpKey() : key, node);
}
JsonRef JsonObject::GetOrDefault(const std::string& key, const JsonRef& fallback) {
    return ContainsKey(key) ? GetByKey(key) : fallback;
}

JsonRef JsonObject::RemoveAt(int index) {
    if (!Has(index)) return {};
    places.erase(entries[index].first);
    for (auto& [key, place] : places) place -= place > static_cast<std::size_t>(index);
    return Take(index);
}
JsonRef JsonObject::RemoveKey(const std::string& key) {
    return ContainsKey(key) ? RemoveAt(static_cast<int>(places[key])) : nullptr;
}
JsonRef JsonObject::RemoveNode(const JsonRef& node) {
    const auto place = std::ranges::find_if(entries, [&](const JsonPair& each) { return Equal(each.second, node); });
    if (place == entries.end()) return {};
    RemoveAt(static_cast<int>(place - entries.begin()));
    return node;
}
