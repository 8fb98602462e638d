#include "engine/picture/color.h"
#include "engine/base/assets.h"

#include <algorithm>
#include <charconv>

void Read(const Value& from, Color& to, const Place& at) {
    if (from.Get<Value::List>()) {
        const auto parts = from.As<std::vector<float>>();
        if (parts.size() != 4) ThrowBadData("expected [red, green, blue, alpha]");
        const auto part = [&](int i) { return static_cast<std::uint8_t>(std::clamp(parts[i], 0.0f, 255.0f) + 0.5f); };
        to = {part(0), part(1), part(2), part(3)};
        return;
    }
    const auto* text = from.Get<std::string>();
    if (!text) ThrowBadData("expected a colour");
    if (const auto* paint = Service<Assets>().Load("look/paints.json").Get<Value::Map>()->Find(*text))
        return Read(*paint->Get<Value::Map>()->Find("color"), to, at);
    std::uint32_t number = 0;
    const char* end = text->data() + text->size();
    const auto [stop, error] = std::from_chars(text->data(), end, number, 16);
    if (stop != end || error != std::errc() || (text->size() != 6 && text->size() != 8))
        ThrowBadData("there is no colour " + *text);
    if (text->size() == 6) number = number << 8 | 0xff;
    const auto part = [&](int shift) { return static_cast<std::uint8_t>(number >> shift); };
    to = {part(24), part(16), part(8), part(0)};
}

void Write(Value& to, const Color& from) { to = Value::List{from.red, from.green, from.blue, from.alpha}; }

glm::vec4 ToVector(Color color, bool glows) {
    const glm::vec4 shares = glm::vec4(color.red, color.green, color.blue, color.alpha) / 255.0f;
    return {glm::vec3(shares) * shares.a, glows ? 0 : shares.a};
}
