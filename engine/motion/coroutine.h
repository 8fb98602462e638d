#pragma once

#include "engine/base/ref.h"
#include "engine/base/services.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <vector>

class Component;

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
// The first step runs inside Start, later ones once a frame. It ends when its owner is disabled or destroyed.
class Coroutine;

struct NextFrame {};
struct Seconds {
    float seconds;
    bool unscaled = false;
};
struct Until {
    std::function<bool()> holds;
};

class Coroutines {
public:
    static Ref<Object> Start(Component& owner, Coroutine routine);  // the Ref is empty when it has ended
    static void Stop(Ref<Object> routine);

    void Advance();  // part of a frame
};
