#include "game/data/tables/json_field.h"

JsonField JsonField::Get(const std::string& key) const {
    const auto* members = Find<Value::Map>();
    const Value* child = members ? members->Find(key) : nullptr;
    return child ? JsonField(*this, *child) : JsonField();
}

JsonField JsonField::GetAt(int index) const {
    const auto* elements = Find<Value::List>();
    return elements && index >= 0 && index < std::ssize(*elements) ? JsonField(*this, (*elements)[index]) : JsonField();
}

void JsonField::ForEachMember(const std::function<bool(const std::string&, const JsonField&)>& visit) const {
    if (const auto* members = Find<Value::Map>())
        for (const auto& [key, value] : *members)
            if (!visit(key, {*this, value})) return;
}

void JsonField::ForEachElement(const std::function<bool(int, const JsonField&)>& visit) const {
    if (const auto* elements = Find<Value::List>())
        for (int i = 0; i < std::ssize(*elements); ++i)
            if (!visit(i, {*this, (*elements)[i]})) return;
}

template <class T>
T JsonField::To() const {
    try {
        if (get_IsValue()) return node->As<T>();
    } catch (const std::exception&) {  // it is of another kind
    }
    return {};
}
template int JsonField::To() const;
template std::int64_t JsonField::To() const;
template float JsonField::To() const;
template double JsonField::To() const;
template std::string JsonField::To() const;

bool JsonField::ToBool() const {
    const std::string text = ToStringValue();
    return !text.empty() && text != "0" && text != "false" && text != "False";
}

JsonField JsonUtil::Parse(std::string_view text) {
    try {
        return JsonField(ParseJson(text));
    } catch (const std::exception&) {
        return {};
    }
}
