#include "engine/scene/wired_event.h"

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
    for (; object; object = object->Parent())
        for (const auto& each : object->Components())
            if (const Type::Method* found = each->type.FindMethod(method)) {
                to = {*each, found, std::move(arguments)};
                return;
            }
    ThrowBadData("nobody has the method " + method);
}

void Read(const Value& from, WiredEvent& to, const Place& at) { Read(from, to.wired, at); }

void WiredEvent::Send() {
    for (const WiredCall& each : wired)
        if (each.component)
            Guard(each.component.Get(), each.method->name, [&] { each.method->Call(*each.component, each.arguments); });
    Signal::Send();
}
