#include "game/save/save_store.h"

bool SaveStore::WriteBytes(const std::string& key, std::string_view bytes) {
    SaveStore& store = Service<SaveStore>();
    if (!store.savingEnabled) return false;
    store.values[key] = bytes;
    store.keyIndex.insert(key);
    return true;
}

std::optional<std::string> SaveStore::ReadBytes(const std::string& key) {
    const std::string* bytes = Service<SaveStore>().values.Find(key);
    return bytes && !bytes->empty() ? std::optional(*bytes) : std::nullopt;
}

bool SaveStore::Has(const std::string& key) { return GetKeys().contains(key); }
const std::set<std::string>& SaveStore::GetKeys() { return Service<SaveStore>().keyIndex; }
void SaveStore::SetSavingEnabled(bool on) { Service<SaveStore>().savingEnabled = on; }

void SaveStore::Delete(const std::string& key) {
    Service<SaveStore>().keyIndex.erase(key);
    Service<SaveStore>().values.Remove(key);
}

void SaveStore::DeleteAll() {
    Service<SaveStore>().keyIndex.clear();
    Service<SaveStore>().values.Clear();
}

void SaveStore::FlushIndex() {}
void SaveStore::LoadIndex() {}
