#include "engine/scene/coroutine.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/component.h"

#include <stdexcept>

using Promise = Coroutine::promise_type;

Promise::Wait Promise::await_transform(Seconds wait) {
    const auto now = [unscaled = wait.unscaled] {
        const Clock& clock = Service<Clock>();
        return unscaled ? clock.unscaledTime : clock.time;
    };
    isDue = [=, end = now() + wait.seconds - 0.0001] { return now() >= end; };  // frames never add up exactly
    return {};
}

Promise::Wait Promise::await_transform(Until wait) {
    isDue = std::move(wait.holds);
    return {};
}

Promise::Wait Promise::await_transform(Coroutine other) {
    if (!other.Step()) return {.isOver = true};
    isDue = [inner = std::make_shared<Coroutine>(std::move(other))] { return !inner->Step(); };
    return {};
}

bool Coroutine::Step() {
    Promise& promise = handle.promise();
    if (promise.isDue && !promise.isDue()) return true;
    promise.isDue = nullptr;
    handle.resume();
    return !handle.done();
}

void Coroutine::End() {
    if (handle) std::exchange(handle, nullptr).destroy();
}

struct Coroutines::Routine : Object {
    Ref<Component> owner;
    Coroutine coroutine;
    unsigned startBeat = Service<Clock>().beat;
    bool isRunning = false;
    bool hasEnded = false;

    Routine(Component& owner, Coroutine coroutine) : owner(owner), coroutine(std::move(coroutine)) {}

    void Step() {
        isRunning = true;
        const bool isFine = Guard(owner.Get(), "coroutine", [this] { hasEnded |= !coroutine.Step(); });
        isRunning = false;
        hasEnded |= !isFine;
        if (hasEnded) End();
    }
    void End() {
        hasEnded = true;
        if (isRunning) return;  // it stops itself, so it ends when this step is over
        Expire();
        coroutine.End();
    }
};

Ref<Object> Coroutines::Start(Component& owner, Coroutine coroutine) {
    if (!owner.gameObject.IsActive()) throw std::logic_error("an inactive object cannot start a coroutine");
    auto& routines = Service<Coroutines>().routines;
    const auto routine = routines.emplace_back(std::make_shared<Routine>(owner, std::move(coroutine)));
    const Ref<Object> ref = *routine;
    routine->Step();
    return ref;
}

void Coroutines::Stop(Ref<Object> routine) {
    if (routine) static_cast<Routine&>(*routine).End();
}

void Coroutines::StopAll(const Component& owner) {
    auto& routines = Service<Coroutines>().routines;
    for (std::size_t i = 0; i < routines.size(); ++i)  // what ends may start others
        if (routines[i]->owner.Get() == &owner) routines[i]->End();
}

void Coroutines::Advance() {
    const unsigned beat = Service<Clock>().beat;
    for (std::size_t i = 0, count = routines.size(); i < count; ++i)
        if (Routine& each = *routines[i]; !each.hasEnded && each.startBeat != beat) each.Step();
    std::erase_if(routines, [](const auto& each) { return each->hasEnded; });
}
