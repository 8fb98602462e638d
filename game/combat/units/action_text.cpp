#include "game/combat/units/action_text.h"

#include <algorithm>

static std::string Unwrapped(std::string text) {
    std::erase_if(text, [](char c) { return c == '[' || c == ']'; });
    std::replace(text.begin(), text.end(), '~', '_');
    return text;
}

Value::List SplitSettings(const std::string& text, const std::vector<bool>& areTexts, bool endsWithList) {
    Value::List settings;
    if (text.empty()) return settings;
    std::size_t start = 0;
    while (start <= text.size() && settings.size() < areTexts.size()) {
        const bool takesRest = endsWithList && settings.size() + 1 == areTexts.size();
        const std::size_t end = takesRest ? text.size() : std::min(text.find('_', start), text.size());
        std::string piece = text.substr(start, end - start);
        if (areTexts[settings.size()]) piece = Unwrapped(piece);
        else
            std::replace_if(
                piece.begin(), piece.end(), [](char c) { return c == '+' || c == '_'; }, '|');
        settings.push_back(std::move(piece));
        start = end + 1;
    }
    return settings;
}

bool CallAction(Component& actor, const std::string& action, const std::string& text) {
    const Type::Method* found = actor.type.FindMethod(action);
    if (found) found->Call(actor, {text});
    return found;
}
