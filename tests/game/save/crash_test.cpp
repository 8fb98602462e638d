#include "game/save/packed_files.h"
#include "game/save/save_archive.h"
#include "game/save/save_folder.h"
#include "game/save/save_step.h"
#include "tests/test_world.h"

#include <fcntl.h>
#include <stdio.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

// A program that saves without pause is killed at random moments. Whatever it had finished must be there, whole.

// Stands in for the system's own: not every disk can exchange two files.
static bool canExchange = true;
extern "C" int renameat2(int from, const char* path, int to, const char* other, unsigned flags) noexcept {
    if (canExchange) return static_cast<int>(syscall(SYS_renameat2, from, path, to, other, flags));
    errno = EINVAL;
    return -1;
}

static int noFolder = 0;  // why the disk takes none
extern "C" int mkdir(const char* path, mode_t mode) noexcept {
    if (noFolder == 0) return static_cast<int>(syscall(SYS_mkdirat, AT_FDCWD, path, mode));
    errno = noFolder;
    return -1;
}

static int noLock = 0;  // why nobody gets one
extern "C" int flock(int file, int how) noexcept {
    if (noLock == 0) return static_cast<int>(syscall(SYS_flock, file, how));
    errno = noLock;
    return -1;
}

// Network disks may not even move a folder in which a file is open.
static bool movesOpenFolders = true;
static bool HasOpenFile(const std::string& folder) {
    std::error_code gone;
    for (const auto& each : std::filesystem::directory_iterator("/proc/self/fd"))
        if (std::filesystem::read_symlink(each, gone).string().starts_with(folder + '/')) return true;
    return false;
}
extern "C" int rename(const char* path, const char* other) noexcept {
    if (movesOpenFolders || !HasOpenFile(path))
        return static_cast<int>(syscall(SYS_renameat2, AT_FDCWD, path, AT_FDCWD, other, 0));
    errno = EACCES;
    return -1;
}

namespace {
constexpr int oldKeys = 6;
constexpr int rounds = 20;

// What the killed program got done; lies in memory that outlives it.
struct Progress {
    struct Key {
        std::atomic<int> begun;  // the last value that it started to save
        std::atomic<int> done;   // the last one that was reported as saved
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
        const std::string fleeting = "deleted" + std::to_string(number);
        SaveStore::Save(fleeting, number);
        SaveStore::Delete(fleeting);
        progress.isDeleted = true;
    }
}

template <class T>
struct Shared {  // with the killed program
    void* const memory = mmap(nullptr, sizeof(T), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    T& value = *new (memory) T();
    ~Shared() { munmap(memory, sizeof(T)); }
};

// Some time after it has begun to count.
void Kill(const std::atomic<int>& count, int microseconds, const std::function<void()>& program) {
    const int before = count;
    const pid_t child = fork();
    ASSERT_GE(child, 0);
    if (child == 0) program();
    while (count == before) std::this_thread::yield();
    std::this_thread::sleep_for(std::chrono::microseconds(microseconds));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
}
}  // namespace

TEST(SaveStore, LosesNothingWhenKilled) {
    TestWorld world;
    const std::string folder = Application::PersistentPath() + "/killed";
    const Shared<Progress> shared;
    Progress& progress = shared.value;
    std::mt19937 random;  // the exact moment depends on the machine all the same

    for (int round = 0; round < rounds; ++round) {
        Kill(progress.keys[0].begun, random() % 5000, [&] { SaveForever(folder, round, progress); });

        Services services;
        services.Add<SaveStore>(folder);
        const auto cameBack = SaveStore::GetKeysFrom("deleted");
        EXPECT_LE(cameBack.size(), progress.isDeleted ? 0u : 1u);
        for (const std::string& key : cameBack) SaveStore::Delete(key);
        for (const std::string& key : SaveStore::GetKeys())
            EXPECT_EQ(key.find('.'), key.npos) << key << " never was one";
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
}

TEST(SaveStore, KeepsAStepWholeWhenKilled) {
    TestWorld world;
    const std::string folder = Application::PersistentPath() + "/killed";
    const Shared<std::atomic<int>> done;
    std::mt19937 random;
    const auto stepForever = [&] {
        Services services;
        services.Add<SaveStore>(folder);
        for (int number = done.value + 1;; done.value = number++) {
            const SaveStep step;
            for (int key = 0; key < oldKeys; ++key) SaveStore::Save(Name(key), number);
            if (number % 2 == 1) SaveStore::Save("odd", true);
            else SaveStore::Delete("odd");
        }
    };
    for (int round = 0; round < rounds; ++round) {
        Kill(done.value, random() % 5000, stepForever);
        Services services;
        services.Add<SaveStore>(folder);
        const int number = SaveStore::Load<int>(Name(0));
        EXPECT_GE(number, done.value) << "a step is lost";
        for (int key = 1; key < oldKeys; ++key) EXPECT_EQ(SaveStore::Load<int>(Name(key)), number);
        EXPECT_EQ(SaveStore::Has("odd"), number % 2 == 1);
        done.value = number;
    }
}

TEST(SaveStore, IsWholeWhenKilledDuringAnImport) {
    TestWorld world;
    const std::string folder = Application::PersistentPath() + "/killed";
    const Shared<std::atomic<int>> done;
    std::mt19937 random;
    const auto check = [] {
        const int number = SaveStore::Load<int>(Name(0));
        for (int key = 1; key < oldKeys; ++key) EXPECT_EQ(SaveStore::Load<int>(Name(key)), number);
    };
    const auto importForever = [&] {
        Services services;
        services.Add<SaveStore>(folder);
        std::string archives[2];
        for (int number : {0, 1}) {
            for (int key = 0; key < oldKeys; ++key) SaveStore::Save(Name(key), number + 1);
            archives[number] = SaveArchive::ExportAll().value();
        }
        for (;; ++done.value)
            if (!SaveArchive::ImportAll(archives[done.value % 2], true)) abort();
    };
    for (int round = 0; round < 2 * rounds; ++round) {
        canExchange = round % 2 == 0;
        Kill(done.value, random() % 5000, importForever);
        Services services;
        services.Add<SaveStore>(folder);
        check();
        EXPECT_TRUE(SaveStore::BringBack(SaveStore::Kept().GetNames().back()));
        SaveStore::LoadIndex();
        check();
    }
}

TEST(SaveStore, TakesAnImportOnANetworkDisk) {
    TestWorld world;
    SaveStore::Save("a", 1);
    const std::string archive = SaveArchive::ExportAll().value();
    SaveStore::Save("a", 2);
    canExchange = movesOpenFolders = false;
    EXPECT_TRUE(SaveArchive::ImportAll(archive, true));
    canExchange = movesOpenFolders = true;
    EXPECT_EQ(SaveStore::Load<int>("a"), 1);
    EXPECT_TRUE(SaveStore::Save("a", 3)) << "its folder is known to be there";

    noLock = EIO;  // in the folder that has just taken its place
    EXPECT_TRUE(SaveArchive::ImportAll(archive, true));
    noLock = 0;
    EXPECT_NE(world.Log(), "");
}

TEST(SaveStore, BeginsOnAReadOnlyNetworkDisk) {
    TestWorld world;
    const std::string folder = Application::PersistentPath() + "/other";
    Services services;
    noLock = EBADF;
    EXPECT_NO_THROW(services.Add<SaveStore>(folder));
    noLock = 0;
}

TEST(SaveStore, BeginsOnDisksThatTakeNothingYet) {
    for (const auto& [error, trouble] : {std::pair(ENOSPC, SaveStore::Trouble::DiskIsFull),
                                         {EDQUOT, SaveStore::Trouble::DiskIsFull},
                                         {EROFS, SaveStore::Trouble::DiskFails}}) {
        TestWorld world;
        const std::string folder = Application::PersistentPath() + "/first/save";
        noFolder = error;
        {
            Services services;
            services.Add<SaveStore>(folder);
            EXPECT_FALSE(SaveStore::Save("a", 1));
            EXPECT_EQ(SaveStore::GetTrouble(), trouble);
            Services second;  // nothing tells them apart yet
            second.Add<SaveStore>(folder);
            SaveStore::Save("a", 2);
            services.Use();
            noFolder = 0;
            SaveStore::FlushIndex();
            EXPECT_EQ(SaveStore::GetTrouble(), SaveStore::Trouble::None);
            second.Use();
            SaveStore::FlushIndex();
            EXPECT_EQ(SaveStore::GetTrouble(), SaveStore::Trouble::DiskFails)
                << "the save belongs to the first one now";
            Services third;
            EXPECT_THROW(third.Add<SaveStore>(folder), SaveFolder::InUse);
        }
        Services next;
        next.Add<SaveStore>(folder);
        EXPECT_EQ(SaveStore::Load<int>("a"), 1);
        EXPECT_NE(world.Log(), "");
    }
}

TEST(SaveStore, StillSavesWhenAKeptSaveCannotComeBack) {
    TestWorld world;
    const std::string folder = Application::PersistentPath() + "/first/save", kept = folder + ".kept/old";
    std::filesystem::create_directories(kept);
    noFolder = EROFS, movesOpenFolders = false;
    std::ofstream open(kept + "/a");
    Services services;
    services.Add<SaveStore>(folder);
    EXPECT_FALSE(SaveStore::BringBack("old"));
    noFolder = 0, movesOpenFolders = true;
    EXPECT_TRUE(SaveStore::Save("a", 1)) << "there was no folder that could be lost";
    EXPECT_NE(world.Log(), "");
}

// The files of an older game get today's names.
TEST(SaveStore, IsWholeWhenKilledWhileItRenames) {
    TestWorld world;
    const std::string folder = Application::PersistentPath() + "/killed";
    for (int key = 0; key < 100; ++key) SaveStore::Save("some_" + Name(key), key);
    const ArchivedFiles files = UnpackFiles(SaveArchive::ExportAll().value());
    const std::set<std::string> keys = SaveStore::GetKeys();
    const Shared<std::atomic<int>> begun;
    std::mt19937 random;
    const auto start = [&] {
        ++begun.value;
        Services services;
        services.Add<SaveStore>(folder);
        SaveStore::FlushIndex();
        while (true) std::this_thread::yield();
    };
    for (int round = 0; round < rounds; ++round) {
        std::filesystem::remove_all(folder);
        for (const auto& [name, content] : files) WriteFile(folder + '/' + name, content, DiskWrite::Later);
        Kill(begun.value, random() % 20000, start);
        Services services;
        services.Add<SaveStore>(folder);
        EXPECT_EQ(SaveStore::GetKeys(), keys);
        for (int key = 0; key < 100; ++key) EXPECT_EQ(SaveStore::Load<int>("some_" + Name(key), -1), key);
    }
}
