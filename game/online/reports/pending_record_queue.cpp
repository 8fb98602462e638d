#include "game/online/reports/pending_record_queue.h"
#include "engine/system/application.h"
#include "engine/system/files.h"
#include "game/data/tables/json_field.h"

#include <fmt/format.h>

#include <filesystem>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

static constexpr char separator = '\x01';  // JSON has none

static PendingRecordQueue& Queue() { return OnDemand<PendingRecordQueue>(); }
static std::string Folder() { return Application::PersistentPath() + "/reports"; }

// A killed game may have written records of a frame that never ended. Whatever they tell happens anew.
void PendingRecordQueue::SetUp() {
    const PendingRecordQueue& queue = Queue();
    DeleteFile(queue.writeIndex + 1);
    Guard(nullptr, "reports", [&] {
        const std::string file = FilePath(queue.writeIndex), text = ::ReadFile(file).value_or("");
        std::size_t end = 0;
        for (int i = 0; i < queue.writeCount && end < text.size(); ++i)
            end = std::min(text.find(separator, end), text.size() - 1) + 1;
        if (end < text.size()) fs::resize_file(file, end);
    });
}

void PendingRecordQueue::Enqueue(const std::string& record) {
    PendingRecordQueue& queue = Queue();
    if (Count() < capacity) {
        queue.records.Value().push_back(record);
        queue.records.Save();
        return;
    }
    if (queue.writeCount >= capacity) {
        if (FileCount() >= fileLimit) return;
        queue.writeIndex = queue.writeIndex + 1;
        queue.writeCount = 0;
    }
    AppendToFile(queue.writeIndex, record);
    queue.writeCount = queue.writeCount + 1;
}

// The file stays until the save has its records for certain, that is, until the server has taken some.
void PendingRecordQueue::Refill() {
    PendingRecordQueue& queue = Queue();
    if (Count() >= capacity / 2 || FileCount() == 0) return;
    for (std::string& each : ReadFile(queue.readIndex)) queue.records.Value().push_back(std::move(each));
    queue.records.Save();
    if (queue.readIndex == queue.writeIndex) {
        queue.writeIndex = queue.writeIndex + 1;
        queue.writeCount = 0;
    }
    queue.readIndex = queue.readIndex + 1;
}

void PendingRecordQueue::RemoveFirst(int count) {
    auto& records = Queue().records;
    records.Value().erase(records.Value().begin(), records.Value().begin() + std::min(count, Count()));
    records.Save();
    for (int file = Queue().readIndex - 1; DeleteFile(file); --file) continue;
}

int PendingRecordQueue::FileCount() {
    const PendingRecordQueue& queue = Queue();
    const bool isEmpty = queue.readIndex == queue.writeIndex && queue.writeCount == 0;
    return isEmpty ? 0 : queue.writeIndex - queue.readIndex + 1;
}

void PendingRecordQueue::Clear() {
    PendingRecordQueue& queue = Queue();
    queue.records = {};
    for (SavedValue<int>* each : {&queue.readIndex, &queue.writeIndex, &queue.writeCount}) *each = 0;
    std::error_code ignored;
    fs::remove_all(Folder(), ignored);
}

std::set<std::string> PendingRecordQueue::Keys() {
    const PendingRecordQueue& queue = Queue();
    return {queue.records.key, queue.readIndex.key, queue.writeIndex.key, queue.writeCount.key};
}

std::string PendingRecordQueue::FilePath(int file) { return fmt::format("{}/{}", Folder(), file); }

void PendingRecordQueue::AppendToFile(int file, const std::string& record) {
    std::error_code ignored;  // when the disk is full, the player hears it from the save
    fs::create_directory(Folder(), ignored);
    std::ofstream(FilePath(file), std::ios::app | std::ios::binary) << record + separator;
}

std::vector<std::string> PendingRecordQueue::ReadFile(int file) {
    std::vector<std::string> found;
    Guard(nullptr, "reports", [&] {
        std::istringstream text(::ReadFile(FilePath(file)).value_or(""));
        for (std::string each; std::getline(text, each, separator);)  // after a power cut one may be damaged
            if (!JsonUtil::Parse(each).get_IsNull()) found.push_back(each);
    });
    return found;
}

bool PendingRecordQueue::DeleteFile(int file) {
    std::error_code ignored;
    return fs::remove(FilePath(file), ignored);
}
