#include "game/services/sdk_json.h"
#include "engine/base/utf8.h"
#include "engine/scene/game_object.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>
#include <stdexcept>

static constexpr int deepest = 100;

// The characters that escapes stand for, and the letters that name them.
static constexpr std::string_view escaped = "\"\\/\b\f\n\r\t", letters = "\"\\/bfnrt";

namespace {
enum class SdkJsonToken {
    None,
    ObjectOpen,
    ObjectClose,
    ArrayOpen,
    ArrayClose,
    Colon,
    Comma,
    String,
    Number,
    True,
    False,
    Null
};

class SdkJsonParser {
public:
    explicit SdkJsonParser(const std::string& text) : text(text) {}
    Value Parse() { return Take(Next()); }

private:
    char Peek() const {
        if (at >= text.size()) throw std::overflow_error("the JSON ends too early");
        return text[at];
    }
    bool IsOver() const { return at >= text.size(); }

    std::string Word() {
        std::string word;
        while (!IsOver() && std::string_view(" \t\r\n{}[],:\"").find(Peek()) == std::string_view::npos)
            word += text[at++];
        return word;
    }

    SdkJsonToken Next() {
        while (std::isspace(static_cast<unsigned char>(Peek())))
            if (++at, IsOver()) return SdkJsonToken::None;
        switch (Peek()) {
            case '{': return SdkJsonToken::ObjectOpen;
            case '[': return SdkJsonToken::ArrayOpen;
            case '}': return ++at, SdkJsonToken::ObjectClose;
            case ']': return ++at, SdkJsonToken::ArrayClose;
            case ',': return ++at, SdkJsonToken::Comma;
            case '"': return SdkJsonToken::String;
            case ':': return SdkJsonToken::Colon;
            default: break;
        }
        if (Peek() == '-' || std::isdigit(static_cast<unsigned char>(Peek()))) return SdkJsonToken::Number;
        const std::string word = Word();
        return word == "false"  ? SdkJsonToken::False
               : word == "true" ? SdkJsonToken::True
               : word == "null" ? SdkJsonToken::Null
                                : SdkJsonToken::None;
    }

    Value Take(SdkJsonToken token) {
        switch (token) {
            case SdkJsonToken::String: return String();
            case SdkJsonToken::Number: return Number();
            case SdkJsonToken::ObjectOpen: return Inner(&SdkJsonParser::Object);
            case SdkJsonToken::ArrayOpen: return Inner(&SdkJsonParser::Array);
            case SdkJsonToken::True: return true;
            case SdkJsonToken::False: return false;
            default: return nullptr;
        }
    }

    Value Inner(Value (SdkJsonParser::*take)()) {
        ++at;
        if (++depth > deepest) throw std::length_error("the JSON is too deep");
        Value value = (this->*take)();
        --depth;
        return value;
    }

    Value Object() {
        Value::Map map;
        while (true) {
            const SdkJsonToken token = Next();
            if (token == SdkJsonToken::Comma) continue;
            if (token == SdkJsonToken::ObjectClose) return map;
            if (token == SdkJsonToken::None) return nullptr;
            const std::string key = String();
            if (Next() != SdkJsonToken::Colon) return nullptr;
            ++at;
            map[key] = Take(Next());
        }
    }

    Value Array() {
        Value::List list;
        while (true) {
            const SdkJsonToken token = Next();
            if (token == SdkJsonToken::Comma) continue;
            if (token == SdkJsonToken::ArrayClose) return list;
            if (token == SdkJsonToken::None) return nullptr;
            list.push_back(Take(token));
        }
    }

    std::string String() {
        std::string result;
        for (++at; !IsOver() && Peek() != '"'; ++at) {
            if (Peek() != '\\') {
                result += Peek();
                continue;
            }
            if (++at, IsOver()) return result;
            const std::size_t letter = letters.find(Peek());
            if (letter != letters.npos) result += escaped[letter];
            else if (Peek() == 'u') AppendUnit(result, ReadUnit(text, at));
        }
        ++at;
        return result;
    }

    Value Number() {
        const std::string word = Word();
        const char *first = word.data(), *last = first + word.size();
        std::int64_t whole = 0;
        double real = 0;
        if (word.find('.') == word.npos && std::from_chars(first, last, whole).ptr == last) return whole;
        if (std::from_chars(first, last, real).ptr != last) real = 0;
        if (word.find('.') != word.npos) return real;
        return std::abs(real) < 9e18 ? static_cast<std::int64_t>(real) : 0;  // 2e3, or too long for a number
    }

    const std::string& text;
    std::size_t at = 0;
    int depth = 0;
};

class SdkJsonWriter {
public:
    void Write(const Value& value) {
        if (const auto* string = value.Get<std::string>()) return WriteString(*string);
        if (const auto* flag = value.Get<bool>()) return Add(*flag ? "true" : "false");
        if (const auto* whole = value.Get<std::int64_t>()) return Add(std::to_string(*whole));
        if (const auto* real = value.Get<double>()) return Add(fmt::format("{}", *real));
        if (const auto* object = value.Get<Ref<::Object>>()) return WriteString(*object ? "object" : "");
        if (const auto* list = value.Get<Value::List>()) return WriteList(*list);
        if (const auto* map = value.Get<Value::Map>()) return WriteMap(*map);
        Add("null");
    }
    std::string text;

private:
    void Add(std::string_view part) { text += part; }

    void WriteList(const Value::List& list) {
        Add("[");
        for (const Value& each : list) {
            if (&each != &list.front()) Add(",");
            Write(each);
        }
        Add("]");
    }
    void WriteMap(const Value::Map& map) {
        Add("{");
        bool isFirst = true;
        for (const auto& [key, value] : map) {
            if (!std::exchange(isFirst, false)) Add(",");
            WriteString(key);
            Add(":");
            Write(value);
        }
        Add("}");
    }
    void WriteString(const std::string& string) {
        Add("\"");
        for (std::size_t at = 0; at < string.size();) WriteSign(NextLetter(string, at));
        Add("\"");
    }
    void WriteSign(std::uint32_t code) {
        const std::size_t known = code < 0x80 && code != '/' ? escaped.find(static_cast<char>(code)) : escaped.npos;
        if (known != escaped.npos) Add(std::string{'\\', letters[known]});
        else if (code >= 32 && code <= 126) text += static_cast<char>(code);
        else if (code < 0x10000) Add(fmt::format("\\u{:04x}", code));
        else Add(fmt::format("\\u{:04x}\\u{:04x}", 0xD7C0 + (code >> 10), 0xDC00 + (code & 0x3FF)));
    }
};
}

Value SdkJson::Deserialize(const std::string& text) { return SdkJsonParser(text).Parse(); }

std::string SdkJson::Serialize(const Value& value) {
    SdkJsonWriter writer;
    writer.Write(value);
    return writer.text;
}
