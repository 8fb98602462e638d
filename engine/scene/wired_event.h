#pragma once

#include "engine/base/signal.h"
#include "engine/scene/component.h"

// A call that an asset wires: "Accept", or "../Hud:ShowHint 3" with an object and an argument. The method is that of
// the object, or of the nearest one above that has it.
struct WiredCall {
    Ref<Component> component;
    const Type::Method* method = nullptr;
    Value::List arguments;

    void Send() const;  // unless the component is gone
};
WiredCall FindCall(Ref<GameObject> object, const std::string& method);  // throws when nobody has it
void Read(const Value& from, WiredCall& to, const Place& at);

// Calls the handlers that an asset wires, then those that code adds. Code removes only its own.
class WiredEvent : public Signal<> {
public:
    std::vector<WiredCall> wired;

    void Send();
    bool Calls(std::string_view method) const;  // as an asset wires it
};
void Read(const Value& from, WiredEvent& to, const Place& at);
