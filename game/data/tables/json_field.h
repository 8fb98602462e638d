#pragma once

#include "engine/base/value.h"

#include <memory>

// One place in a JSON text from outside, read without fear: what is missing or of another kind reads as an empty
// field, and that as 0, false or an empty text.
class JsonField {
public:
    JsonField() = default;
    explicit JsonField(Value value) : node(std::make_shared<const Value>(std::move(value))) {}

    bool get_IsNull() const { return !node || node->IsNull(); }
    bool get_IsObject() const { return Find<Value::Map>(); }
    bool get_IsArray() const { return Find<Value::List>(); }
    bool get_IsValue() const { return !get_IsNull() && !get_IsObject() && !get_IsArray(); }

    JsonField Get(const std::string& key) const;
    JsonField GetAt(int index) const;
    void ForEachMember(const std::function<bool(const std::string& key, const JsonField& value)>& visit) const;
    void ForEachElement(const std::function<bool(int index, const JsonField& value)>& visit) const;  // until false

    std::string ToStringValue() const { return To<std::string>(); }
    bool ToBool() const;
    int ToInt() const { return To<int>(); }
    std::int64_t ToLong() const { return To<std::int64_t>(); }
    float ToFloat() const { return To<float>(); }
    double ToDouble() const { return To<double>(); }

private:
    JsonField(const JsonField& root, const Value& child) : node(root.node, &child) {}  // keeps the whole text alive

    template <class T>
    const T* Find() const {
        return node ? node->Get<T>() : nullptr;
    }
    template <class T>
    T To() const;

    std::shared_ptr<const Value> node;
};

struct JsonUtil {
    static JsonField Parse(std::string_view text);  // empty when it is no JSON
};
