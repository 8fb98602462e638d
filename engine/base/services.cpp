#include "engine/base/services.h"

#include <stdexcept>

Services::~Services() {
    front.reset();
    Use();
    for (; !all.empty(); all.pop_back()) *all.back().current = nullptr;
    running = nullptr;
}

void Services::Keep(Entry added) {
    *added.current = added.service.get();
    all.push_back(std::move(added));
}

void Services::ThrowMissing(std::string_view type) {
    throw std::logic_error("there is no running " + std::string(type));
}

Services& Services::PutInFront() {
    Services& behind = *running;
    behind.front = std::make_unique<Services>();
    Services& added = *behind.front;
    added.behind = &behind;
    added.all = behind.all;
    added.Use();
    return added;
}

void Services::LeaveFront() {
    Services& game = *running->behind;
    game.front.reset();
    game.Use();
}

void Services::Use() {
    if (front) return front->Use();
    if (running && running != this)
        for (const Entry& each : running->all) *each.current = nullptr;
    running = this;
    for (const Entry& each : all) *each.current = each.service.get();
}
