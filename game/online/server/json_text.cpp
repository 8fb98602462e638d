#include "engine/base/utf8.h"
#include "game/online/server/json_node.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

// Writing.

std::string JsonNode::ToString() {
    std::string text;
    WriteTo(text, {});
    return text;
}

std::string JsonNode::ToIndentedString(int indentStep) {
    std::string text;
    WriteTo(text, {.mode = JsonWriteMode::Indented, .indentStep = indentStep});
    return text;
}

void JsonContainer::WriteTo(std::string& text, const Layout& layout) {
    if (layout.level == deepest) throw std::length_error("the JSON is too deep");  // or it holds itself
    Layout inner = layout;
    if (singleLine) inner.mode = JsonWriteMode::Compact;
    inner.indent += inner.indentStep, ++inner.level;
    const bool isIndented = inner.mode == JsonWriteMode::Indented;
    const auto breakLine = [&](int indent) {
        if (isIndented) text += '\n' + std::string(std::max(indent, 0), ' ');
    };

    text += IsObject() ? '{' : '[';
    for (const JsonPair& each : entries) {
        if (&each != &entries.front()) text += ',';
        breakLine(inner.indent);
        if (IsObject()) text += '"' + EscapeText(each.first) + (isIndented ? "\": " : "\":");
        each.second->WriteTo(text, inner);
    }
    breakLine(layout.indent);
    text += IsObject() ? '}' : ']';
}

void JsonNumber::WriteTo(std::string& text, const Layout&) { text += std::isfinite(number) ? GetText() : "null"; }

// The characters that escapes stand for, and the letters that name them.
static constexpr std::string_view escaped = "\\\"\n\r\t\b\f", letters = "\\\"nrtbf";

std::string JsonNode::EscapeText(std::string_view text) {
    std::string result;
    result.reserve(text.size() + text.size() / 10);
    for (const char each : text) {
        const std::size_t known = escaped.find(each);
        if (known != escaped.npos) result += {'\\', letters[known]};
        else if (static_cast<unsigned char>(each) < ' ') result += fmt::format("\\u{:04X}", each);
        else result += each;
    }
    return result;
}

class JsonNode::Reader {
public:
    explicit Reader(std::string_view text) : text(text) {}

    JsonRef Read() {
        for (; at < text.size(); ++at) Take(text[at]);
        if (isQuoted) throw std::invalid_argument("the JSON has an odd number of quotation marks");
        return current ? current : ScalarFromToken(token, wasQuoted);
    }

private:
    void Take(char sign) {
        if (sign == '"') isQuoted = !isQuoted, wasQuoted |= isQuoted;
        else if (sign == '\\') Escape();
        else if (sign == '\n' || sign == '\r') return;
        else if (isQuoted) token += sign;
        else if (sign == '{') Open(std::make_shared<JsonObject>());
        else if (sign == '[') Open(std::make_shared<JsonArray>());
        else if (sign == '}' || sign == ']') Close();
        else if (sign == ':') key = std::exchange(token, ""), wasQuoted = false;
        else if (sign == ',') EndValue();
        else if (sign != ' ' && sign != '\t') token += sign;
    }

    void Open(const JsonRef& container) {
        if (open.size() == deepest) throw std::length_error("the JSON is too deep");
        if (current) current->AddWithKey(key, container);
        open.push_back(current = container);
        key.clear(), token.clear();
    }

    void Close() {
        if (open.empty()) throw std::invalid_argument("the JSON has too many closing brackets");
        open.pop_back();
        EndValue();
        if (!open.empty()) current = open.back();
    }

    void EndValue() {
        if (!token.empty() || wasQuoted) {
            if (!current) throw std::invalid_argument("the JSON has a comma outside of brackets");
            current->AddWithKey(key, ScalarFromToken(token, wasQuoted));
        }
        key.clear(), token.clear(), wasQuoted = false;
    }

    // Outside of quotation marks, it and the next character don't count.
    void Escape() {
        ++at;
        if (!isQuoted) return;
        if (at >= text.size()) throw std::invalid_argument("the JSON ends within an escape");
        const std::size_t known = letters.find(text[at]);
        if (text[at] == 'u') AppendUnit(token, ReadUnit(text, at));
        else token += known == letters.npos ? text[at] : escaped[known];
    }

    const std::string_view text;
    std::size_t at = 0;
    std::vector<JsonRef> open;
    JsonRef current;  // the innermost one, or the last that was closed
    std::string token, key;
    bool isQuoted = false, wasQuoted = false;
};

JsonRef JsonNode::Parse(std::string_view text) { return Reader(text).Read(); }

JsonRef JsonNode::ScalarFromToken(const std::string& token, bool wasQuoted) {
    if (wasQuoted) return FromString(token);
    std::string word = token;
    std::ranges::transform(word, word.begin(), [](unsigned char c) { return std::tolower(c); });
    if (word == "true" || word == "false") return FromBool(word == "true");
    if (word == "null") return JsonNull::Shared();
    const auto number = std::make_shared<JsonNumber>(std::nan(""));
    number->SetText(token);
    if (std::isnan(number->GetDouble())) return FromString(token);
    return number;
}
