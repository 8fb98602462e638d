#include "engine/scene/wired_event.h"

#include <algorithm>

WiredCall FindCall(Ref<GameObject> object, const std::string& method) {
    for (; object; object = object->Parent())
        for (const auto& each : object->Components())
            if (const Type::Method* found = each->type.FindMethod(method)) return {*each, found, {}};
    ThrowBadData("nobody has the method " + method);
}

void WiredCall::Send() const {
    if (component) Guard(component.Get(), method->name, [this] { method->Call(*component, arguments); });
}

void Read(const Value& from, WiredCall& to, const Place& at) {
    std::string method = from.As<std::string>();
    Value::List arguments;
    if (const auto space = method.find(' '); space != std::string::npos) {
        arguments.push_back(method.substr(space + 1));
        method.erase(space);
    }
    Ref<GameObject> object = at.object;
    if (const auto colon = method.find(':'); colon != std::string::npos) {
        object = object->Find(method.substr(0, colon));
        method.erase(0, colon + 1);
    }
    to = FindCall(object, method);
    to.arguments = std::move(arguments);
}

void Read(const Value& from, WiredEvent& to, const Place& at) { Read(from, to.wired, at); }

void WiredEvent::Send() {
    for (const WiredCall& each : wired) each.Send();
    Signal::Send();
}

bool WiredEvent::Calls(std::string_view method) const {
    return std::any_of(wired.begin(), wired.end(), [=](const WiredCall& each) { return each.method->name == method; });
}
