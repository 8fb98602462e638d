#include "game/online/reports/pending_record_queue.h"
#include "engine/system/application.h"
#include "game/save/save_step.h"
#include "tests/test_world.h"

#include <filesystem>
#include <fstream>

using Queue = PendingRecordQueue;

static void Add(int count) {
    const SaveStep step;
    for (int i = 0; i < count; ++i) Queue::Enqueue(R"({"time":1})");
}

TEST(PendingRecordQueue, PutsIntoFilesWhatTheSaveHasNoRoomFor) {
    TestWorld world;
    const struct {
        int more, records, files;
    } cases[] = {{0, 0, 0}, {80, 80, 0}, {1, 80, 1}, {79, 80, 1}, {1, 80, 2}, {98 * 80 + 79, 80, 100}, {1, 80, 100}};
    for (const auto& each : cases) {
        Add(each.more);
        EXPECT_EQ(Queue::Count(), each.records) << each.more;
        EXPECT_EQ(Queue::FileCount(), each.files) << each.more;
    }
    int all = 0;
    while (Queue::Count() > 0) {
        all += Queue::Count();
        Queue::RemoveFirst(Queue::Count());
        Queue::Refill();
    }
    EXPECT_EQ(all, 80 + 100 * 80);  // the last one was dropped
    EXPECT_EQ(Queue::FileCount(), 0);
}

TEST(PendingRecordQueue, TakesFilesBackWhenItRunsLow) {
    TestWorld world;
    Add(85);
    Queue::RemoveFirst(40);
    Queue::Refill();
    EXPECT_EQ(Queue::Count(), 40);
    Queue::RemoveFirst(1);
    Queue::Refill();
    EXPECT_EQ(Queue::Count(), 39 + 5);
    EXPECT_EQ(Queue::FileCount(), 0);
}

// The game can be killed before the save has what comes from a file, and the machine while the file is written.
TEST(PendingRecordQueue, KeepsAFileUntilItsRecordsAreSafe) {
    TestWorld world;
    const std::string file = Application::PersistentPath() + "/reports/0";
    Add(81);
    std::ofstream(file, std::ios::app) << R"({"ti)" << '\x01' << '\x01' << R"({"time":2})" << '\x01';
    Queue::RemoveFirst(80);
    Queue::Refill();
    EXPECT_EQ(Queue::Records(), (std::vector<std::string>{R"({"time":1})", R"({"time":2})"}));
    EXPECT_TRUE(std::filesystem::exists(file));
    Queue::RemoveFirst(1);
    EXPECT_FALSE(std::filesystem::exists(file));
}

TEST(PendingRecordQueue, ForgetsWhatAFrameWroteThatNeverEnded) {
    TestWorld world;
    const std::string folder = Application::PersistentPath() + "/reports/";
    Add(82);
    for (const char* file : {"0", "1"}) std::ofstream(folder + file, std::ios::app) << R"({"time":2})" << '\x01';
    world.Restart();
    Queue::SetUp();
    Queue::RemoveFirst(80);
    Queue::Refill();
    EXPECT_EQ(Queue::Records(), std::vector<std::string>(2, R"({"time":1})"));
    EXPECT_FALSE(std::filesystem::exists(folder + "1"));
}
