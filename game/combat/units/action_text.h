#pragma once

#include "engine/scene/component.h"

// Many actions take all their settings in one text, since ',' already separates the arguments of a timeline's call:
//     void Rotate(Monster& monster, float degrees, float seconds);        1.5, Rotate(90_0.5)
// '_' separates the settings, '+' the parts of a list or record. A list at the end takes all that is left. A text may
// carry an action with settings of its own: [90~0.5] becomes 90_0.5.
Value::List SplitSettings(const std::string& text, const std::vector<bool>& areTexts, bool endsWithList);

// Calls an action by its name, as another one carries it. False when there is none of that name.
bool CallAction(Component& actor, const std::string& action, const std::string& text);

// For records in such texts, whose last parts may be missing: 1.5+0.2. Whoever has one calls it in his Read.
template <class T>
void ReadFirstParts(const Value& from, T& to, const Place& at) {
    const auto text = from.As<std::string>();
    if (text.empty()) return;
    const Value::List parts = SplitText(text, '|');
    for (std::size_t i = 0; i < parts.size(); ++i) TypeOf<T>().fields.at(i).Read(&to, parts[i], at);
}

template <class T>
constexpr bool isList = false;
template <class T>
constexpr bool isList<std::vector<T>> = true;

// Registers such actions, the last settings with defaults: AddTextAction<Rotate>(type, 0.5f).
template <auto Action, class... Defaults>
void AddTextAction(Type& type, Defaults... defaults) {
    [&]<class Owner, class Result, class... Args>(Result (*)(Owner&, Args...)) {
        const auto code = [last = Value::List{Value(defaults)...}](Object* object, const Value::List& arguments) {
            const std::vector<bool> areTexts{std::same_as<std::decay_t<Args>, std::string>...};
            const std::vector<bool> areLists{isList<std::decay_t<Args>>...};
            Value::List settings = SplitSettings(arguments.at(0).As<std::string>(), areTexts, areLists.back());
            const std::size_t missing = sizeof...(Args) - std::min(sizeof...(Args), settings.size());
            if (missing <= last.size()) settings.insert(settings.end(), last.end() - missing, last.end());
            CallWith<Args...>(settings, [&](const auto&... each) {
                if (object) Action(static_cast<Owner&>(*object), each...);
            });
        };
        const Value::List noText(sizeof...(Args) == sizeof...(Defaults), Value(std::string()));
        type.methods.push_back({NameOf<Action>(), 1, noText, code});
    }(Action);
}
