#include "game/save/disk_writer.h"
#include "engine/system/files.h"

#include <gtest/gtest.h>

#include <sys/syscall.h>
#include <unistd.h>

#include <filesystem>
#include <functional>

static std::function<void(const std::string& content)> onSync;

// Stands in for the system's own, and tells which content it brings onto the disk.
extern "C" int fsync(int file) {
    char content[10];
    if (onSync) onSync({content, static_cast<std::size_t>(std::max<ssize_t>(pread(file, content, 10, 0), 0))});
    return static_cast<int>(syscall(SYS_fsync, file));
}

namespace {
class DiskWriterTest : public testing::Test {
protected:
    DiskWriterTest() { mkdtemp(folder.data()); }
    ~DiskWriterTest() override {
        onSync = nullptr;
        std::filesystem::remove_all(folder);
    }

    std::string folder = "/dev/shm/disk-writer-XXXXXX";
    std::string synced;
};
}  // namespace

TEST_F(DiskWriterTest, SyncsWhatChangesMeanwhileAgain) {
    {
        DiskWriter writer(folder);
        onSync = [&](const std::string& content) {
            synced += content + ' ';
            if (content == "first") writer.Write("file", "second");
        };
        writer.Write("file", "first");
    }
    EXPECT_EQ(synced, "first second ");
    EXPECT_EQ(ReadFile(folder + "/file"), "second");
}

TEST_F(DiskWriterTest, DeletesOnlyWhenWhatWasWrittenBeforeIsOnTheDisk) {
    { DiskWriter(folder).Write("old", "two"); }
    {
        DiskWriter writer(folder);
        onSync = [&](const std::string& content) {
            synced += content + (ReadFile(folder + "/old") ? " before " : " too late ");
            if (content == "one") writer.Write("merged", "more");
        };
        writer.Write("merged", "one");
        writer.Remove("old");
        EXPECT_FALSE(writer.List().contains("old"));
        std::filesystem::copy(folder, folder + "/killed");  // as a killed game leaves it
        EXPECT_FALSE(DiskWriter(folder + "/killed").List().contains("old"));
    }
    EXPECT_EQ(synced, "one before more before ");
    EXPECT_TRUE(std::filesystem::exists(folder + "/merged"));
    EXPECT_FALSE(std::filesystem::exists(folder + "/old") || std::filesystem::exists(folder + "/old.new"));
}
