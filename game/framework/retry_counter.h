#pragma once

#include <functional>
#include <memory>

// Steps of which each asks for the next when it has done its work, however long that takes:
//     RetryCounter::Run(files.size(), [=](const RetryCounter::Ptr& counter) {
//         Download(files[counter->get_Attempt()], [=] { counter->TryNext(); });
//     });
// Nothing more happens when a step does not ask.
class RetryCounter {
public:
    using Ptr = std::shared_ptr<RetryCounter>;  // lives as long as a step keeps it

    // Both begin at once.
    RetryCounter(int limit, std::function<void(int attempt, bool isLast)> step) : limit(limit), step(std::move(step)) {
        TryNext();
    }
    static void Run(int limit, std::function<void(const Ptr& counter)> step) {
        const auto counter = std::make_shared<RetryCounter>(0, nullptr);
        counter->limit = limit;
        counter->step = [step = std::move(step), weak = std::weak_ptr(counter)](int, bool) { step(weak.lock()); };
        counter->TryNext();
    }

    void TryNext() {  // nothing after the last one
        if (count >= limit) return;
        const int attempt = count++;
        step(attempt, count == limit);
    }

    int get_Limit() const { return limit; }
    int get_Attempt() const { return count - 1; }  // the running one, from 0 on
    bool get_Exhausted() const { return count >= limit; }

private:
    int limit;
    int count = 0;
    std::function<void(int attempt, bool isLast)> step;
};
