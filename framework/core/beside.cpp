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
    std::vector<std::function<void()>> results;
    bool running = false, ending = false;

    void Run() {
        std::unique_lock lock(mutex);
        while (!jobs.empty()) {
            const Job job = std::move(jobs.front());
            jobs.pop_front();
            lock.unlock();
            auto result = job();
            lock.lock();
            if (result && !ending) results.push_back(std::move(result));
        }
        running = false;
        changed.notify_all();
    }
};

Beside::Beside(bool threads) : work(std::make_shared<Work>(threads)) {}

Beside::~Beside() {
    std::unique_lock lock(work->mutex);
    work->ending = true;
    work->changed.wait_for(lock, std::chrono::seconds(2), [this] { return !work->running; });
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
    const auto results = std::exchange(work->results, {});
    lock.unlock();
    for (const auto& each : results) Border("answer", each);
}

}
