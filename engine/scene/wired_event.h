#pragma once

#include "engine/base/signal.h"
#include "engine/scene/component.h"

// A call that an asset wires: "Accept", or "../Reel:RollToId 2009,2" with an object and arguments. The method is that of
// the object, or of the nearest one above that has it. From the cell of a list, the method also gets the number of the
// cell: "Buy" calls Buy(cell), "Buy 3" calls Buy(3, cell), and in a list within a list there are two, the outer one first.
struct WiredCall {
    Ref<Component> component;
    const Type::Method* method = nullptr;
    Value::List arguments;
    Ref<GameObject> from = {};  // where it is wired

    void Send() const;   // unless the component is gone
    void Check() const;  // throws if the method takes other arguments

private:
    Value::List All() const;
};

// A component on each cell of a list.
class Numbered {
public:
    virtual ~Numbered() = default;
    int index = -1;  // below 0: in no list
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
