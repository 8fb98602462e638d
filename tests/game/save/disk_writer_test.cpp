#include "game/save/disk_writer.h"
#include "engine/system/files.h"

#include <gtest/gtest.h>

#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <filesystem>
#include <functional>
#include <map>

namespace fs = std::filesystem;

// Stand in for the system's own, and tell which file reaches the disk.
static std::function<void(ino_t file)> onSync;

static int Sync(long call, int file) {
    struct stat status;
    const auto listener = onSync;  // which may listen with another one from here on
    if (listener && fstat(file, &status) == 0) listener(status.st_ino);
    return static_cast<int>(syscall(call, file));
}
extern "C" int fsync(int file) { return Sync(SYS_fsync, file); }
extern "C" int fdatasync(int file) { return Sync(SYS_fdatasync, file); }

namespace {
class DiskWriterTest : public testing::Test {
protected:
    ~DiskWriterTest() override { onSync = nullptr; }

    // What the next start finds when the power is cut now: of a file that has not reached the disk, only the name is left.
    std::string AfterPowerCut() const {
        const std::string left = home.path + "/left";
        fs::remove_all(left);
        fs::create_directory(left);
        for (const fs::path& file : fs::directory_iterator(folder)) {
            struct stat status;
            const bool isOnDisk = stat(file.c_str(), &status) == 0 && onDisk.contains(status.st_ino);
            WriteFile(left / file.filename(), isOnDisk ? ReadFile(file).value() : "", DiskWrite::Later);
        }
        { const DiskWriter goesOn(left); }
        return Describe(left);
    }
    static std::string Describe(const std::string& folder) {
        std::string all;
        for (const std::string name : {"gems", "ticket", "sword"})
            if (const auto content = ReadFile(folder + '/' + name)) all += name + ' ' + *content + ' ';
        return all;
    }

    const TemporaryFolder home;
    const std::string folder = home.path + "/save";
    std::set<ino_t> onDisk;
};
}  // namespace

static ArchivedFiles Step(const std::map<std::string, std::string>& files) {
    ArchivedFiles step;
    for (const auto& [name, content] : files) step[name] = content;
    return step;
}

TEST_F(DiskWriterTest, KnowsWhatAKilledGameHasLeft) {
    for (const char* name : {"gems", "ticket.old.new", "ticket.new", "sword.new.new"})
        WriteFile(folder + '/' + name, "1");
    EXPECT_EQ(DiskWriter(folder).Names(), (std::set<std::string>{"gems", "ticket", "sword"}));
}

TEST_F(DiskWriterTest, APowerCutLeavesWholeSteps) {
    const std::string before = "gems 100 ticket 1 ", bought = "gems 40 sword new ", later = "gems 50 sword new ";
    std::set<std::string> found;
    const auto watch = [&](ino_t file) {
        const auto self = std::exchange(onSync, nullptr);  // the next start syncs, too
        found.insert(AfterPowerCut());
        onDisk.insert(file);
        found.insert(AfterPowerCut());
        onSync = self;
    };
    onSync = [&](ino_t file) { onDisk.insert(file); };
    DiskWriter(folder).Write(Step({{"gems", "100"}, {"ticket", "1"}}));
    {
        DiskWriter writer(folder);
        onSync = [&](ino_t file) {
            onSync = watch;
            writer.Write(Step({{"gems", "50"}}));  // meanwhile the game goes on
            watch(file);
        };
        writer.Write(Step({{"gems", "40"}, {"sword", "new"}, {"ticket", ""}}));
        EXPECT_TRUE(writer.Names().contains("sword") && !writer.Names().contains("ticket"));
    }
    EXPECT_EQ(found, (std::set{before, bought, later}));
    EXPECT_EQ(Describe(folder), later);
}
