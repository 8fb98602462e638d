#pragma once

#include "engine/base/value.h"

#include <cstdint>
#include <iterator>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

class JsonNode;
class JsonArray;
class JsonObject;
class JsonContainer;
using JsonRef = std::shared_ptr<JsonNode>;
using JsonPair = std::pair<std::string, JsonRef>;  // the elements of an array have no key

enum class JsonNodeKind { Array = 1, Object, String, Number, Null, Bool, Pending };
enum class JsonWriteMode { Compact, Indented };

// JSON that can be built, changed and read without asking first what is there. Everything may be asked of every node, and
// what doesn't apply to it answers with nothing, 0 or false. A missing entry is a pending node, which joins its container
// when something is written through it:
//     const auto root = std::make_shared<JsonObject>();
//     root->GetByKey("a")->GetByKey("b")->SetByKey("c", JsonNode::FromInt(1));  // {"a":{"b":{"c":1}}}
// RequestManager reads its answers with these; all others read JSON with JsonField.
class JsonNode : public std::enable_shared_from_this<JsonNode> {
public:
    static constexpr int deepest = 100;  // levels; more are an error for reader and writer

    virtual ~JsonNode() = default;
    virtual JsonNodeKind GetKind() const = 0;

    // Forgiving: malformed text becomes whatever can be made of it. Throws where even that fails.
    static JsonRef Parse(std::string_view text);
    std::string ToString();
    std::string ToIndentedString(int indentStep);
    static std::string EscapeText(std::string_view text);

    static JsonRef FromString(std::string text);
    static JsonRef FromInt(std::int32_t number) { return FromDouble(number); }
    static JsonRef FromLong(std::int64_t number) { return FromDouble(static_cast<double>(number)); }
    static JsonRef FromFloat(float number) { return FromDouble(number); }
    static JsonRef FromDouble(double number);
    static JsonRef FromBool(bool flag);
    static JsonRef FromPair(const JsonPair& pair) { return pair.second; }

    // These change nothing, whatever they are given. What isn't there is no text, 0 or false.
    static bool CountsAsNull(const JsonRef& node);
    static std::optional<std::string> TextOf(const JsonRef& node);
    static std::int32_t IntOf(const JsonRef& node) { return CountsAsNull(node) ? 0 : node->GetInt(); }
    static std::int64_t LongOf(const JsonRef& node) { return CountsAsNull(node) ? 0 : node->GetLong(); }
    static double DoubleOf(const JsonRef& node) { return CountsAsNull(node) ? 0 : node->GetDouble(); }
    static float FloatOf(const JsonRef& node) { return CountsAsNull(node) ? 0 : node->GetFloat(); }
    static bool BoolOf(const JsonRef& node) { return !CountsAsNull(node) && node->GetBool(); }

    // All that counts as null is equal. A node can also be compared with a plain text, number or bool.
    static bool Equal(const JsonRef& one, const JsonRef& other);
    static bool Equal(const JsonRef& one, const Value& plain);
    static bool NotEqual(const JsonRef& one, const auto& other) { return !Equal(one, other); }
    virtual bool Equals(const JsonRef& other) { return other.get() == this; }
    virtual bool Equals(const Value&) { return false; }

    bool IsNumber() const { return GetKind() == JsonNodeKind::Number; }
    bool IsString() const { return GetKind() == JsonNodeKind::String; }
    bool IsBool() const { return GetKind() == JsonNodeKind::Bool; }
    bool IsNull() const { return GetKind() == JsonNodeKind::Null; }
    bool IsArray() const { return GetKind() == JsonNodeKind::Array; }
    bool IsObject() const { return GetKind() == JsonNodeKind::Object; }

    // What it holds. A pending node that is asked for a number, a bool or a container becomes one.
    virtual std::string GetText() { return ""; }
    virtual void SetText(const std::string&) {}  // one that can't be read as what it holds changes nothing
    virtual double GetDouble();
    virtual void SetDouble(double number);
    virtual std::int32_t GetInt();
    virtual void SetInt(std::int32_t number) { SetDouble(number); }
    virtual float GetFloat() { return static_cast<float>(GetDouble()); }
    virtual void SetFloat(float number) { SetDouble(number); }
    virtual bool GetBool();
    virtual void SetBool(bool flag) { SetText(flag ? "true" : "false"); }
    virtual std::int64_t GetLong();
    virtual void SetLong(std::int64_t number) { SetText(std::to_string(number)); }
    virtual std::shared_ptr<JsonArray> GetArray() { return {}; }
    virtual std::shared_ptr<JsonObject> GetObject() { return {}; }

    // Entries. Arrays ignore keys and add at their end whatever has no place yet.
    virtual int GetCount() { return 0; }
    virtual JsonRef GetAt(int) { return {}; }
    virtual void SetAt(int, const JsonRef&) {}
    virtual JsonRef GetByKey(const std::string&) { return {}; }
    virtual void SetByKey(const std::string&, const JsonRef&) {}
    virtual void AddWithKey(const std::string&, const JsonRef&) {}  // an object makes up a key where there is none
    virtual void Append(const JsonRef& node) { AddWithKey("", node); }
    // Return what went.
    virtual JsonRef RemoveKey(const std::string&) { return {}; }
    virtual JsonRef RemoveAt(int) { return {}; }
    virtual JsonRef RemoveNode(const JsonRef& node) { return node; }
    virtual bool ContainsKey(const std::string&) { return false; }
    virtual JsonRef GetOrDefault(const std::string&, const JsonRef& fallback) { return fallback; }

    // Walks the entries; a step fails when they have changed meanwhile. For all of them: Pairs(), Keys(), Values().
    class Enumerator;
    template <auto part>
    class PartEnumerator;
    using KeyEnumerator = PartEnumerator<&JsonPair::first>;
    using ValueEnumerator = PartEnumerator<&JsonPair::second>;
    class JsonPairView;
    virtual Enumerator GetEnumerator();
    KeyEnumerator Keys();
    ValueEnumerator Values();
    JsonPairView Pairs();
    std::vector<JsonRef> GetChildren();

    // In indented text, a container on a single line has all of its content there.
    virtual bool GetSingleLine() { return false; }
    virtual void SetSingleLine(bool) {}

    struct Layout {
        JsonWriteMode mode = JsonWriteMode::Compact;
        int indentStep = 0, indent = 0, level = 0;
    };
    virtual void WriteTo(std::string& text, const Layout& layout) = 0;

private:
    class Reader;
    static JsonRef ScalarFromToken(const std::string& token, bool wasQuoted);
};

class JsonNode::Enumerator {
public:
    using difference_type = std::ptrdiff_t;
    using value_type = JsonPair;

    Enumerator() = default;  // over nothing
    explicit Enumerator(std::shared_ptr<JsonContainer> container);

    bool IsValid() const { return container != nullptr; }  // false: that node has no entries at all
    const JsonPair& operator*() const;
    Enumerator& operator++();
    void operator++(int) { ++*this; }
    bool operator==(std::default_sentinel_t) const;

private:
    std::shared_ptr<JsonContainer> container;
    std::size_t at = 0;
    unsigned edition = 0;
};

// The keys or the nodes alone, once: for (const std::string& key : node->Keys())
template <auto part>
class JsonNode::PartEnumerator {
public:
    using difference_type = std::ptrdiff_t;
    using value_type = std::remove_cvref_t<decltype(std::declval<JsonPair>().*part)>;

    PartEnumerator() = default;
    explicit PartEnumerator(Enumerator enumerator) : enumerator(std::move(enumerator)) {}

    const value_type& operator*() const { return (*enumerator).*part; }
    PartEnumerator& operator++() { return ++enumerator, *this; }
    void operator++(int) { ++enumerator; }
    bool operator==(std::default_sentinel_t end) const { return enumerator == end; }

    PartEnumerator begin() const { return *this; }
    std::default_sentinel_t end() const { return {}; }

private:
    Enumerator enumerator;
};

// Keys and nodes, as often as one likes: for (const auto& [key, each] : node->Pairs())
class JsonNode::JsonPairView {
public:
    explicit JsonPairView(JsonRef node) : node(std::move(node)) {}
    Enumerator begin() const { return CountsAsNull(node) ? Enumerator() : node->GetEnumerator(); }
    std::default_sentinel_t end() const { return {}; }

private:
    JsonRef node;
};

inline JsonNode::KeyEnumerator JsonNode::Keys() { return KeyEnumerator(GetEnumerator()); }
inline JsonNode::ValueEnumerator JsonNode::Values() { return ValueEnumerator(GetEnumerator()); }
inline JsonNode::JsonPairView JsonNode::Pairs() { return JsonPairView(shared_from_this()); }

class JsonContainer : public JsonNode {
public:
    int GetCount() override { return static_cast<int>(entries.size()); }
    Enumerator GetEnumerator() override;
    bool GetSingleLine() override { return singleLine; }
    void SetSingleLine(bool on) override { singleLine = on; }
    void WriteTo(std::string& text, const Layout& layout) override;

protected:
    friend class JsonNode::Enumerator;
    bool Has(int index) const { return index >= 0 && index < std::ssize(entries); }
    void Add(const std::string& key, const JsonRef& node);
    void Put(std::size_t index, const JsonRef& node);  // in the place of another
    JsonRef Take(std::size_t index);

    std::vector<JsonPair> entries;
    unsigned edition = 0;  // another one whenever the entries have changed

private:
    bool singleLine = false;
};

class JsonArray : public JsonContainer {
public:
    JsonNodeKind GetKind() const override { return JsonNodeKind::Array; }
    std::shared_ptr<JsonArray> GetArray() override { return std::static_pointer_cast<JsonArray>(shared_from_this()); }
    JsonRef GetAt(int index) override;
    void SetAt(int index, const JsonRef& node) override;
    JsonRef GetByKey(const std::string&) override { return GetAt(-1); }
    void SetByKey(const std::string&, const JsonRef& node) override { Add("", node); }
    void AddWithKey(const std::string&, const JsonRef& node) override { Add("", node); }
    JsonRef RemoveAt(int index) override;
    JsonRef RemoveNode(const JsonRef& node) override;
};

class JsonObject : public JsonContainer {
public:
    JsonNodeKind GetKind() const override { return JsonNodeKind::Object; }
    std::shared_ptr<JsonObject> GetObject() override {
        return std::static_pointer_cast<JsonObject>(shared_from_this());
    }
    JsonRef GetAt(int index) override;
    void SetAt(int index, const JsonRef& node) override;
    JsonRef GetByKey(const std::string& key) override;
    void SetByKey(const std::string& key, const JsonRef& node) override;
    void AddWithKey(const std::string& key, const JsonRef& node) override;
    JsonRef RemoveKey(const std::string& key) override;
    JsonRef RemoveAt(int index) override;
    JsonRef RemoveNode(const JsonRef& node) override;
    bool ContainsKey(const std::string& key) override { return places.contains(key); }
    JsonRef GetOrDefault(const std::string& key, const JsonRef& fallback) override;

private:
    std::unordered_map<std::string, std::size_t> places;  // in the entries, by key
};

class JsonString : public JsonNode {
public:
    explicit JsonString(std::string text) : text(std::move(text)) {}
    JsonNodeKind GetKind() const override { return JsonNodeKind::String; }
    std::string GetText() override { return text; }
    void SetText(const std::string& to) override { text = to; }
    bool Equals(const JsonRef& other) override { return other && other->IsString() && other->GetText() == text; }
    bool Equals(const Value& plain) override { return plain.Get<std::string>() && *plain.Get<std::string>() == text; }
    void WriteTo(std::string& to, const Layout&) override { to += '"' + EscapeText(text) + '"'; }

private:
    std::string text;
};

class JsonNumber : public JsonNode {
public:
    explicit JsonNumber(double number) : number(number) {}
    explicit JsonNumber(const std::string& text) { JsonNumber::SetText(text); }  // 0 when it is none
    JsonNodeKind GetKind() const override { return JsonNodeKind::Number; }
    std::string GetText() override;
    void SetText(const std::string& text) override;
    double GetDouble() override { return number; }
    void SetDouble(double to) override { number = to; }
    std::int64_t GetLong() override;
    bool Equals(const JsonRef& other) override { return other && other->IsNumber() && other->GetDouble() == number; }
    bool Equals(const Value& plain) override;
    void WriteTo(std::string& text, const Layout& layout) override;

private:
    double number = 0;
};

class JsonBool : public JsonNode {
public:
    explicit JsonBool(bool flag) : flag(flag) {}
    explicit JsonBool(const std::string& text) { JsonBool::SetText(text); }  // false when it is no word for one
    JsonNodeKind GetKind() const override { return JsonNodeKind::Bool; }
    std::string GetText() override { return flag ? "True" : "False"; }
    void SetText(const std::string& text) override;
    bool GetBool() override { return flag; }
    void SetBool(bool to) override { flag = to; }
    bool Equals(const JsonRef&) override { return false; }  // only a plain one is equal
    bool Equals(const Value& plain) override { return plain.Get<bool>() && *plain.Get<bool>() == flag; }
    void WriteTo(std::string& text, const Layout&) override { text += flag ? "true" : "false"; }

private:
    bool flag = false;
};

class JsonNull : public JsonNode {
public:
    static const JsonRef& Shared();  // the only one
    JsonNodeKind GetKind() const override { return JsonNodeKind::Null; }
    std::string GetText() override { return "null"; }
    bool GetBool() override { return false; }
    void SetBool(bool) override {}
    void WriteTo(std::string& text, const Layout&) override { text += "null"; }

private:
    JsonNull() = default;
};

// What an entry is that isn't there yet.
class JsonPendingNode : public JsonNode {
public:
    explicit JsonPendingNode(JsonRef parent, std::optional<std::string> name = {})
        : parent(std::move(parent)),
          name(std::move(name)) {}
    JsonNodeKind GetKind() const override { return JsonNodeKind::Pending; }
    bool Equals(const JsonRef& other) override { return !other || other.get() == this; }

    double GetDouble() override { return Attach(FromInt(0)), 0; }
    void SetDouble(double number) override { Attach(FromDouble(number)); }
    std::int64_t GetLong() override { return Attach(FromInt(0)), 0; }
    void SetLong(std::int64_t number) override { Attach(FromLong(number)); }
    bool GetBool() override { return Attach(FromBool(false)), false; }
    void SetBool(bool flag) override { Attach(FromBool(flag)); }
    std::shared_ptr<JsonArray> GetArray() override { return Attach(std::make_shared<JsonArray>()); }
    std::shared_ptr<JsonObject> GetObject() override { return Attach(std::make_shared<JsonObject>()); }

    JsonRef GetAt(int) override { return std::make_shared<JsonPendingNode>(shared_from_this()); }
    void SetAt(int, const JsonRef& node) override { Append(node); }
    JsonRef GetByKey(const std::string& key) override {
        return std::make_shared<JsonPendingNode>(shared_from_this(), key);
    }
    void SetByKey(const std::string& key, const JsonRef& node) override { GetObject()->AddWithKey(key, node); }
    void AddWithKey(const std::string& key, const JsonRef& node) override { GetObject()->AddWithKey(key, node); }
    void Append(const JsonRef& node) override { GetArray()->Append(node); }
    void WriteTo(std::string& text, const Layout&) override { text += "null"; }

private:
    // Once: whoever writes through it again reaches nobody.
    template <class Node>
    std::shared_ptr<Node> Attach(std::shared_ptr<Node> node) {
        if (const JsonRef to = std::exchange(parent, {})) name ? to->AddWithKey(*name, node) : to->Append(node);
        return node;
    }

    JsonRef parent;  // none once it is attached
    std::optional<std::string> name;
};
