#pragma once

#include "engine/scene/component.h"

// How labels, lists and tabs find what the panel above them knows. Prefabs use it through shows.h.

// Whatever shows facts. The scope above it calls this in every frame, from the top down.
class Shown : public Component {
public:
    virtual void ShowFacts() = 0;
};

// Knows facts, and keeps up to date what is shown below it: a panel, a page, the cell of a list.
class Scope : public Shown {
public:
    void ShowFacts() override;
    Ref<Scope> Around() const { return gameObject.Parent()->GetInParents<Scope>(); }

    // What else it knows, beside its own fields.
    struct Source {
        const Type* type = nullptr;
        const void* data = nullptr;  // null when it is gone
    };
    virtual Source StandsFor() const { return {}; }
    virtual bool IsShownByList() const { return false; }

private:
    void Collect(const GameObject& object);

    std::vector<Ref<Shown>> all;  // without those of the scopes below
    unsigned seenChanges = 0;     // of its objects, when `all` was complete
};

// One fact by its name, as it is known at some object: by the nearest scope above it that has such a field. An object that
// moves elsewhere goes on showing what it did.
class Fact {
public:
    Fact(const GameObject& at, std::string name);  // throws when nobody above knows it

    std::string name;
    Value value;  // when it was last looked at; of a list, its length

    bool Update();  // looks at it; false when it is the same as before
    void Set(const Value& to);
    std::string Word() const;  // as names of assets have it: "3", "Claimed"

    // The entries of a list. A single record is a list of one.
    std::size_t Count() const;
    Scope::Source Entry(std::size_t index) const;

private:
    bool FindIn(const Scope::Source& record);
    const void* Find() const;

    Ref<Scope> scope;
    bool isOfRecord = false;  // of what the scope stands for
    std::ptrdiff_t offset = 0;
    const Type::Kind* kind = nullptr;
};
