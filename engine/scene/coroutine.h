#pragma once

#include "engine/base/ref.h"
#include "engine/base/services.h"

#include <coroutine>
#include <functional>

class Component;

struct NextFrame {};
struct Seconds {
    float seconds;
    bool unscaled = false;  // runs on while the game is paused
};
struct Until {
    std::function<bool()> holds;
};

// A function that takes several frames:
//     Coroutine Blink() {
//         for (int i = 0; i < 3; ++i) {
//             icon->SetEnabled(false);
//             co_await Seconds{0.2f};
//             icon->SetEnabled(true);
//             co_await NextFrame{};
//         }
//     }
//     auto routine = Coroutines::Start(*this, Blink());
// It can also wait Until something holds, or for another one: co_await Blink().
class Coroutine {
public:
    struct promise_type {
        std::function<bool()> isDue;  // null: in the next frame

        promise_type() = default;  // or the compiler would fill isDue from the coroutine's first argument
        Coroutine get_return_object() { return Coroutine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { throw; }  // to whoever runs the next step

        struct Wait {
            bool isOver = false;
            bool await_ready() const { return isOver; }
            void await_suspend(std::coroutine_handle<>) const {}
            void await_resume() const {}
        };
        Wait await_transform(NextFrame) { return {}; }
        Wait await_transform(Seconds wait);
        Wait await_transform(Until wait);
        Wait await_transform(Coroutine other);
    };

    Coroutine(Coroutine&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
    ~Coroutine() { End(); }

    bool Step();  // false when it has ended
    void End();

private:
    using Handle = std::coroutine_handle<promise_type>;
    explicit Coroutine(Handle handle) : handle(handle) {}

    Handle handle;
};

// All running ones. The first step runs inside Start, later ones once a frame, after Update. They end with their
// owner, also when it is only switched off.
class Coroutines {
public:
    static Ref<Object> Start(Component& owner, Coroutine coroutine);  // the Ref is empty when it has ended
    static void Stop(Ref<Object> routine);
    static void StopAll(const Component& owner);

    void Advance();  // part of a frame

private:
    struct Routine;
    std::vector<std::shared_ptr<Routine>> routines;
};
