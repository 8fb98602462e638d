#include "game/ui/facts.h"
#include "engine/base/log.h"

void Scope::ShowFacts() {
    if (seenChanges != gameObject.Changes()) {
        all.clear();
        seenChanges = gameObject.Changes();
        Collect(gameObject);
    }
    for (std::size_t i = 0; i < all.size(); ++i)
        if (Shown* each = all[i].Get(); each && each->gameObject.Parent()->IsActive())
            Guard(each, "ShowFacts", [&] { each->ShowFacts(); });
}

void Scope::Collect(const GameObject& object) {
    const Ref<Scope> scope = object.Get<Scope>();
    if (scope && scope.Get() != this) {
        if (!scope->IsShownByList()) all.push_back(scope);
        return;
    }
    for (const auto& component : object.Components())
        if (auto* shown = dynamic_cast<Shown*>(component.get()); shown && shown != this) all.push_back(*shown);
    for (const auto& child : object.Children()) Collect(*child);
}

static Scope::Source FieldsOf(const Scope& scope) { return {&scope.type, dynamic_cast<const void*>(&scope)}; }

Fact::Fact(const GameObject& at, std::string wanted) : name(std::move(wanted)) {
    for (scope = at.GetInParents<Scope>(); scope; scope = scope->Around()) {
        isOfRecord = FindIn(scope->StandsFor());
        if (isOfRecord || FindIn(FieldsOf(*scope))) break;
    }
    if (!scope) ThrowBadData("nobody above knows " + name);
    Update();
}

bool Fact::FindIn(const Scope::Source& record) {
    auto* owner = const_cast<void*>(record.data);
    const Type::Field* field = owner ? record.type->FindField(owner, name) : nullptr;
    if (!field) return false;
    kind = field->kind;
    offset = static_cast<char*>(field->find(owner)) - static_cast<const char*>(record.data);
    return true;
}

const void* Fact::Find() const {
    if (!scope) return nullptr;
    const Scope::Source owner = isOfRecord ? scope->StandsFor() : FieldsOf(*scope);
    return owner.data ? static_cast<const char*>(owner.data) + offset : nullptr;
}

bool Fact::Update() {
    const void* now = Find();
    if (!now) return false;
    if (!kind->count && kind->copy) return kind->copy(now, value);
    const auto count = static_cast<std::int64_t>(Count());
    if (const auto* known = value.Get<std::int64_t>(); known && *known == count) return false;
    value = count;
    return true;
}

void Fact::Set(const Value& to) {
    if (const void* now = Find()) kind->read(const_cast<void*>(now), to, {name});
}

std::string Fact::Word() const {
    if (kind->type)
        for (const auto& [member, number] : kind->type()->members)
            if (number == *value.Get<std::int64_t>()) return std::string(member);
    return value.As<std::string>();
}

std::size_t Fact::Count() const {
    const void* now = Find();
    if (!now) return 0;
    return kind->count ? kind->count(now) : 1;
}

Scope::Source Fact::Entry(std::size_t index) const {
    const void* now = Find();
    const Type::Kind* entry = kind->count ? kind->entries : kind;
    if (!entry->type) ThrowBadData(name + " is no list of records");
    if (!now || (kind->count && index >= kind->count(now))) return {};
    return {entry->type(), kind->count ? kind->entry(now, index) : now};
}
