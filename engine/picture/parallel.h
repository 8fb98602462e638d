#pragma once

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

namespace Workshop {

// Calls `work` with each number below `count`, on all cores at once, and returns when all is done.
template <class Work>
void InParallel(int count, const Work& work) {
    std::atomic<int> next = 0;
    const auto run = [&] {
        for (int i; (i = next++) < count;) work(i);
    };
    const int cores = std::clamp(static_cast<int>(std::thread::hardware_concurrency()), 1, 8);
    std::vector<std::jthread> helpers(static_cast<std::size_t>(std::min(cores, std::max(count, 1)) - 1));
    for (std::jthread& helper : helpers) helper = std::jthread(run);
    run();
}

}
