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

TEST(DiskWriter, SyncsWhatChangesMeanwhileAgain) {
    std::string folder = "/dev/shm/disk-writer-XXXXXX";
    ASSERT_TRUE(mkdtemp(folder.data()));
    std::string synced;
    {
        DiskWriter writer(folder);
        onSync = [&](const std::string& content) {
            synced += content + ' ';
            if (content == "first") writer.Write("file", "second");
        };
        writer.Write("file", "first");
    }
    onSync = nullptr;
    EXPECT_EQ(synced, "first second ");
    EXPECT_EQ(ReadFile(folder + "/file"), "second");
    std::filesystem::remove_all(folder);
}
