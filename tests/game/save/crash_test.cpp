#include "game/save/save_store.h"
#include "tests/test_world.h"

#include <sys/mman.h>
#include <sys/wait.h>

#include <atomic>
#include <random>
#include <thread>

// A program that saves without pause is killed at random moments. Whatever it had finished must be there, whole.

namespace {
constexpr int oldKeys = 6;
constexpr int rounds = 20;

// What the killed program got done; lies in memory that outlives it.
struct Progress {
    struct Key {
        std::atomic<int> begun;  // the last value that it started to save,
        std::atomic<int> done;   // and the last one that was reported as saved
    };
    Key keys[oldKeys + rounds];  // one joins in each round
    std::atomic<bool> isDeleted;
};

std::string Name(int key) { return "key" + std::to_string(key); }
std::vector<int> Content(int number) { return std::vector<int>(number * 37 % 100 + 1, number); }

[[noreturn]] void SaveForever(const std::string& folder, int round, Progress& progress) {
    std::vector<int> mine = {oldKeys + round};
    for (int key = 0; key < oldKeys; ++key) mine.push_back(key);
    Services services;
    services.Add<SaveStore>(folder);
    for (int number = progress.keys[0].begun + 1;; ++number) {
        for (int key : mine) {
            progress.keys[key].begun = number;
            if (SaveStore::Save(Name(key), Content(number))) progress.keys[key].done = number;
        }
        SaveStore::FlushIndex();
        progress.isDeleted = false;
        SaveStore::Save("deleted", number);
        SaveStore::Delete("deleted");
        progress.isDeleted = true;
    }
}
}  // namespace

TEST(SaveStore, LosesNothingWhenKilled) {
    TestWorld world;
    const std::string folder = Application::PersistentPath() + "/killed";
    void* memory = mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    Progress& progress = *new (memory) Progress();
    std::mt19937 random;  // the exact moment depends on the machine all the same

    for (int round = 0; round < rounds; ++round) {
        const int before = progress.keys[0].begun;
        const pid_t child = fork();
        if (child == 0) SaveForever(folder, round, progress);
        while (progress.keys[0].begun == before) std::this_thread::yield();
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 5000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);

        Services services;
        services.Add<SaveStore>(folder);
        EXPECT_FALSE(progress.isDeleted && SaveStore::Has("deleted")) << "it came back";
        for (int key = 0; key <= oldKeys + round; ++key) {
            Progress::Key& was = progress.keys[key];
            const auto found = SaveStore::TryLoad<std::vector<int>>(Name(key));
            if (!found) {
                EXPECT_EQ(was.done, 0) << Name(key) << " is lost";
                continue;
            }
            EXPECT_TRUE(*found == Content(was.begun) || *found == Content(was.done)) << Name(key) << " is broken";
            was.done = was.begun = found->front();
        }
    }
    munmap(memory, sizeof(Progress));
}
