#include "game/online/update/threading.h"
#include "game/online/update/zip_utility.h"

// Hands over what the archive reports, from whatever thread.
class Threading::Listener : public UnzipCallback {
public:
    Listener(PerFrameCallbacker& runner, const std::atomic<bool>& ending, const std::atomic<bool>& isCancelled,
             Completion completion)
        : runner(runner),
          ending(ending),
          isCancelled(isCancelled),
          completion(std::move(completion)) {}

    bool GoesOn() override { return !ending && !isCancelled; }
    void OnFinished(bool result) override {
        hasReported = true;
        runner.Take([completion = completion, result] { completion(result); });
    }

    bool hasReported = false;

private:
    PerFrameCallbacker& runner;
    const std::atomic<bool>&ending, &isCancelled;
    const Completion completion;
};

Threading::~Threading() { ending = true; }

void Threading::Start(std::function<void(Listener&)> unpack, Completion completion,
                      const std::atomic<bool>& isCancelled) {
    auto work = [unpack = std::move(unpack), listener = Listener(Service<PerFrameCallbacker>(), ending, isCancelled,
                                                                 std::move(completion))]() mutable {
        Guard(nullptr, "unpacking", [&] { unpack(listener); });
        if (!listener.hasReported) listener.OnFinished(false);
    };
    if (threads) workers.emplace_back(std::move(work));
    else work();
}

void Threading::RunInBackground(std::string archive, const std::string& folder, Completion completion,
                                const std::string& password) {
    const auto unpack = [=, archive = std::move(archive)](Listener& listener) {
        ZipUtility::UnzipFile(std::span<const char>(archive), folder, password, &listener);
    };
    Service<Threading>().Start(unpack, std::move(completion), never);
}

void Threading::RunInBackgroundFromFile(const std::string& file, const std::string& folder, Completion completion,
                                        const std::string& password, const std::atomic<bool>& isCancelled) {
    const auto unpack = [=](Listener& listener) {
        ZipUtility::UnzipFile(std::filesystem::path(file), folder, password, &listener);
    };
    Service<Threading>().Start(unpack, std::move(completion), isCancelled);
}
