#include "game/data/player/saved_data_manager.h"
#include "game/data/program/resource_version.h"

void SavedDataManager::SetUp() {
    DataTable<NoticeRow>::Load("notices", true);
    TableRegistry<NoticeRecord>::LoadAll();

    const bool isFresh = !SaveStore::Has(isFirstRun.key);
    if (isFresh)
        for (auto* each : {&firstVersion, &currentVersion}) *each = ResourceVersion::get_Current().major;
    else UpdateVersion();
    if (isFresh || isFirstRun) isFirstRun = isFresh;
    for (const auto& [key, record] : TableRegistry<NoticeRecord>::get_Records()) {
        if (record->state != NoticeRecord::Undecided || record->data->initialState == NoticeRow::Nobody) continue;
        record->state = record->data->initialState == (isFresh ? NoticeRow::NewPlayers : NoticeRow::KnownPlayers)
                            ? NoticeRecord::New
                            : NoticeRecord::Known;
        record->Save();
    }
}

bool SavedDataManager::IsNew(const std::string& notice) {
    const NoticeRecord* record = TableRegistry<NoticeRecord>::Get(notice);
    return record && !record->seen && record->state == NoticeRecord::New &&
           record->data->initialState != NoticeRow::Nobody;
}

void SavedDataManager::MarkSeen(const std::string& notice) {
    NoticeRecord* record = TableRegistry<NoticeRecord>::Get(notice);
    if (!record || std::exchange(record->seen, true)) return;
    record->Save();
}

void SavedDataManager::UpdateVersion() {
    const int major = ResourceVersion::get_Current().major;
    if (currentVersion >= major) return;
    previousVersion = int(currentVersion);
    currentVersion = major;
}
