#pragma once

#include "game/save/saved_value.h"

// Reports that wait for their server, each as its JSON. The first lie in the save; what is too much for it goes into
// numbered files beside the save, and comes back from there as soon as there is room.
class PendingRecordQueue {
public:
    static constexpr int capacity = 80;    // of the list in the save, and of each file
    static constexpr int fileLimit = 100;  // when all are full, new records are dropped

    static void SetUp();  // with each start of the game
    static void Enqueue(const std::string& record);
    static void Refill();  // from one file, when the list runs low
    static const std::vector<std::string>& Records() { return OnDemand<PendingRecordQueue>().records; }
    static int Count() { return static_cast<int>(Records().size()); }
    static void RemoveFirst(int count);  // the server has them
    static int FileCount();
    static void Clear();                  // files included
    static std::set<std::string> Keys();  // in the save; they count at this computer alone

private:
    static std::string FilePath(int file);
    static void AppendToFile(int file, const std::string& record);
    static std::vector<std::string> ReadFile(int file);
    static bool DeleteFile(int file);  // false: there was none

    SavedList<std::string> records{"reports"};
    // The files that count. A file's number is never used again, or an old one might be read twice.
    SavedValue<int> readIndex{"reports_read_file"}, writeIndex{"reports_write_file"}, writeCount{"reports_write_count"};
};
