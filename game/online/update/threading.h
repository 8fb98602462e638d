#pragma once

#include "game/framework/per_frame_callbacker.h"

#include <atomic>
#include <thread>

// Unpacks archives beside the game, on a thread of their own. Whoever asked hears on the main thread, in a later frame.
class Threading {
public:
    using Completion = std::function<void(bool result)>;

    explicit Threading(bool threads) : threads(threads) {}
    ~Threading();  // ends at once what is still being unpacked, and nobody hears of it

    static void RunInBackground(std::string archive, const std::string& folder, Completion completion,
                                const std::string& password);
    static void RunInBackgroundFromFile(const std::string& file, const std::string& folder, Completion completion,
                                        const std::string& password, const std::atomic<bool>& isCancelled = never);

    bool threads;  // false: it is done before these return

private:
    class Listener;
    void Start(std::function<void(Listener&)> unpack, Completion completion, const std::atomic<bool>& isCancelled);

    static constexpr std::atomic<bool> never = false;

    std::atomic<bool> ending = false;
    std::vector<std::jthread> workers;
};
