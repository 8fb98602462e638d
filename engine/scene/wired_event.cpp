#include "engine/scene/wired_event.h"

#include <algorithm>

WiredCall FindCall(Ref<GameObject> object, const std::string& method) {
    for (; object; object = object->Parent())
        for (const auto& each : object->Components())
            if (const Type::Method* found = each->type.FindMethod(method)) return {*each, found, {}};
    ThrowBadData("nobody has the method " + method);
}

static void AddNumbers(const Ref<GameObject>& object, Value::List& to) {
    if (!object) return;
    AddNumbers(object->Parent(), to);
    for (const auto& each : object->Components())
        if (const auto* cell = dynamic_cast<const Numbered*>(each.get()); cell && cell->index >= 0)
            to.push_back(cell->index);
}

Value::List WiredCall::All() const {
    Value::List all = arguments;
    AddNumbers(from, all);
    return all;
}

void WiredCall::Send() const {
    if (component) Guard(component.Get(), method->name, [&] { method->Call(*component, All()); });
}

void WiredCall::Check() const { method->Check(All()); }

void Read(const Value& from, WiredCall& to, const Place& at) {
    std::string method = from.As<std::string>();
    Value::List arguments;
    if (const auto space = method.find(' '); space != std::string::npos) {
        arguments = SplitText(method.substr(space + 1), ',');
        method.erase(space);
    }
    Ref<GameObject> object = at.object;
    if (const auto colon = method.find(':'); colon != std::string::npos) {
        object = object->Find(method.substr(0, colon));
        method.erase(0, colon + 1);
    }
    to = FindCall(object, method);
    to.arguments = std::move(arguments);
    to.from = at.object;
}

void Read(const Value& from, WiredEvent& to, const Place& at) { Read(from, to.wired, at); }

void WiredEvent::Send() {
    for (const WiredCall& each : wired) each.Send();
    Signal::Send();
}

bool WiredEvent::Calls(std::string_view method) const {
    return std::any_of(wired.begin(), wired.end(), [=](const WiredCall& each) { return each.method->name == method; });
}
