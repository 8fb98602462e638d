#pragma once

#include "engine/base/services.h"
#include "game/data/tables/data_table.h"
#include "game/save/held_value.h"
#include "game/save/keyed_value.h"
#include "game/save/saved_value.h"

#include <fmt/format.h>

#include <algorithm>

// What the player owns or has done, as records that each belong to a row of a table: gear, heroes, chapters. Every
// record has a place of its own in the save, and whoever changes one saves it:
//     struct GearRecord : RegistryRecord<GearRow> { int level = 1; };
//     types.Add<GearRecord, DataObject>().Saved<&GearRecord::level>();
//
//     GearRecord& sword = Registry<GearRecord>::Register(rowId);
//     ++sword.level;
//     sword.Save();
// The name of the type is part of the saved keys.
struct DataObject : Object {
    int id = 0;       // in a Registry; 0 while it is in none
    std::string key;  // of its row

    ~DataObject() override { HeldValue::Release(this); }
    bool Save() const { return save && save(*this); }  // false when it is in no registry

    bool (*save)(const DataObject& record) = nullptr;  // given by its registry
};

template <class TRow>
struct RegistryRecord : DataObject {
    using Row = TRow;
    const TRow* data = nullptr;  // never null in a registry

    bool Setup(const std::string& rowKey) {  // false when the table has no such row
        const TRow* row = DataTable<TRow>::Get(rowKey);
        if (!row) row = DataTable<TRow>::Get(Shortcuts::Parse<int>(rowKey));
        if (row) data = row, key = row->key;
        return row;
    }
};

// Any number of records, each with an id that no other record ever gets. Keep a Ref to one, since it may be removed.
template <class TRecord>
class Registry {
public:
    using Records = OrderedMap<int, std::unique_ptr<TRecord>>;

    static void Init();       // after its table; again when the save is another one
    static void SaveIndex();  // the list of ids; saved once after many changes

    static TRecord& Register(std::unique_ptr<TRecord> record, bool saveIndex = true);
    static TRecord& Register(const std::string& rowKey, bool saveIndex = true);
    static TRecord& Register(int rowId, bool saveIndex = true) { return Register(std::to_string(rowId), saveIndex); }
    static bool Remove(int id, bool saveIndex = true);  // false when there is none

    static TRecord* Get(int id);           // null when there is none
    static TRecord* FindByKey(int rowId);  // the first one of this row
    static Records& get_Records() { return OnDemand<Registry>().records; }

private:
    static std::string Key(int id) { return fmt::format("{}_{}", NameOf<TRecord>(), id); }
    static std::string IndexKey() { return fmt::format("{}_ids", NameOf<TRecord>()); }
    static std::vector<int> SavedIds();
    static TRecord& Keep(int id, std::unique_ptr<TRecord> record);

    Records records;
    std::vector<int> unread;   // their row or text is missing today; they stay in the index
    std::vector<int> removed;  // wait for the next index, so that a cut-short exchange loses neither side
};

// One record for every row of a table, made when the row is new.
template <class TRecord>
class TableRegistry {
public:
    using Records = OrderedMap<std::string, std::unique_ptr<TRecord>>;

    static void LoadAll();  // after its table; again when the save is another one

    static TRecord* Get(const std::string& rowKey);  // null when there is none
    static TRecord* Get(int rowId) { return Get(std::to_string(rowId)); }
    static Records& get_Records() { return OnDemand<TableRegistry>().records; }

private:
    static std::string Key(const std::string& rowKey) { return fmt::format("{}_{}", NameOf<TRecord>(), rowKey); }

    Records records;
};

// The last id that any registry gave away.
struct RegistryIds {
    SavedValue<int> last{"registry_last_id"};
};

// When the list can't be read, the records themselves tell.
template <class TRecord>
std::vector<int> Registry<TRecord>::SavedIds() {
    if (const auto ids = SaveStore::TryLoad<std::vector<int>>(IndexKey())) return *ids;
    std::vector<int> ids;
    for (const std::string& key : SaveStore::GetKeys())
        if (const int id = Shortcuts::Parse<int>(key.substr(key.rfind('_') + 1)); key == Key(id)) ids.push_back(id);
    std::ranges::sort(ids);
    return ids;
}

template <class TRecord>
void Registry<TRecord>::Init() {
    Registry& all = OnDemand<Registry>();
    SavedValue<int>& last = OnDemand<RegistryIds>().last;
    last.Load(true);
    Records known = std::exchange(all.records, {});
    all.unread.clear();
    all.removed.clear();
    for (const int id : SavedIds()) {
        if (last < id) last = id;  // a damaged file or a power cut may have brought an older one back
        std::unique_ptr<TRecord> record = std::move(known[id]);
        if (!record) record = std::make_unique<TRecord>();
        if (SaveStore::FromJson(Key(id), *record) && record->Setup(record->key)) Keep(id, std::move(record));
        else all.unread.push_back(id);
    }
}

template <class TRecord>
void Registry<TRecord>::SaveIndex() {
    std::vector<int> ids = OnDemand<Registry>().unread;
    for (const auto& [id, record] : get_Records()) ids.push_back(id);
    SaveStore::Save(IndexKey(), ids);
    for (const int id : std::exchange(OnDemand<Registry>().removed, {})) SaveStore::Delete(Key(id));
}

template <class TRecord>
TRecord& Registry<TRecord>::Keep(int id, std::unique_ptr<TRecord> record) {
    record->id = id;
    record->save = [](const DataObject& each) {
        return SaveStore::Save(Key(each.id), static_cast<const TRecord&>(each));
    };
    HeldValue::Hold(Key(id), *record);
    return *(get_Records()[id] = std::move(record));
}

template <class TRecord>
TRecord& Registry<TRecord>::Register(std::unique_ptr<TRecord> record, bool saveIndex) {
    SavedValue<int>& last = OnDemand<RegistryIds>().last;
    last = last + 1;
    TRecord& kept = Keep(last, std::move(record));
    kept.Save();
    if (saveIndex) SaveIndex();
    return kept;
}

template <class TRecord>
TRecord& Registry<TRecord>::Register(const std::string& rowKey, bool saveIndex) {
    auto record = std::make_unique<TRecord>();
    if (!record->Setup(rowKey))
        throw std::logic_error(fmt::format("{}: there is no row {}", NameOf<TRecord>(), rowKey));
    return Register(std::move(record), saveIndex);
}

template <class TRecord>
bool Registry<TRecord>::Remove(int id, bool saveIndex) {
    if (!get_Records().Remove(id)) return false;
    OnDemand<Registry>().removed.push_back(id);
    if (saveIndex) SaveIndex();
    return true;
}

template <class TRecord>
TRecord* Registry<TRecord>::Get(int id) {
    const auto* record = get_Records().Find(id);
    return record ? record->get() : nullptr;
}

template <class TRecord>
TRecord* Registry<TRecord>::FindByKey(int rowId) {
    for (const auto& [id, record] : get_Records())
        if (record->data->id == rowId) return record.get();
    return nullptr;
}

template <class TRecord>
void TableRegistry<TRecord>::LoadAll() {
    Records known = std::exchange(get_Records(), {});
    const auto load = [&](const std::string& rowKey) {
        std::unique_ptr<TRecord>& record = get_Records()[rowKey] = std::move(known[rowKey]);
        if (!record) record = std::make_unique<TRecord>();
        else ReadJson(ToJson(TRecord()), *record);  // as if it were new
        SaveStore::FromJson(Key(rowKey), *record);
        record->Setup(rowKey);
        record->save = [](const DataObject& each) {
            return SaveStore::Save(Key(each.key), static_cast<const TRecord&>(each));
        };
        HeldValue::Hold(Key(rowKey), *record);
    };
    using Row = typename TRecord::Row;
    for (const auto& [key, row] : DataTable<Row>::get_Rows()) load(row.key);
    for (const auto& [key, row] : DataTable<Row>::get_RowsByKey()) load(key);
}

template <class TRecord>
TRecord* TableRegistry<TRecord>::Get(const std::string& rowKey) {
    const auto* record = get_Records().Find(rowKey);
    return record ? record->get() : nullptr;
}
