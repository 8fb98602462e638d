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
    std::vector<std::jthread> helpers(std::min(std::max(std::thread::hardware_concurrency(), 1u), 8u) - 1);
    for (std::jthread& helper : helpers) helper = std::jthread(run);
    run();
}

}
