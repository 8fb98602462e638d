#include "framework/core/beside.h"
#include "framework/core/border.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace Brindlekit {

struct Beside::Work {
    explicit Work(bool threads) : threads(threads) {}
    const bool threads;
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<Job> jobs;
    std::deque<std::function<void()>> results;
    bool running = false, ending = false;
    bool isStuck = false;  // somebody has waited for it in vain

    void Run() {
        std::unique_lock lock(mutex);
        while (!jobs.empty()) {
            const Job job = std::move(jobs.front());
            jobs.pop_front();
            lock.unlock();
            std::function<void()> result;
            try {
                result = job();
            } catch (...) {  // is told where others are
                result = [mistake = std::current_exception()] { std::rethrow_exception(mistake); };
            }
            lock.lock();
            if (result && !ending) results.push_back(std::move(result));
        }
        running = false;
        changed.notify_all();
    }
};

Beside::Beside(bool threads) : work(std::make_shared<Work>(threads)) {}

void Beside::Finish() {
    static constexpr std::chrono::seconds patience(2);
    std::unique_lock lock(work->mutex);
    work->ending = true;
    if (!work->isStuck) work->isStuck = !work->changed.wait_for(lock, patience, [this] { return !work->running; });
    work->jobs.clear();
    work->results.clear();
}

void Beside::Do(Job job) {
    std::unique_lock lock(work->mutex);
    work->jobs.push_back(std::move(job));
    if (std::exchange(work->running, true)) return;
    lock.unlock();
    if (work->threads) std::thread([work = work] { work->Run(); }).detach();
    else work->Run();
}

void Beside::Deliver() {
    std::unique_lock lock(work->mutex);
    for (std::size_t left = work->results.size(); left > 0 && !work->results.empty(); --left) {
        const auto result = std::move(work->results.front());
        work->results.pop_front();
        lock.unlock();
        Border("answer", result);
        lock.lock();
    }
}

}
