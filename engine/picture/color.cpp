#include "engine/picture/color.h"
#include "engine/base/assets.h"

#include <charconv>

void Read(const Value& from, Color& to, const Place& at) {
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
