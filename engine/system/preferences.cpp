#include "engine/system/preferences.h"
#include "engine/base/log.h"
#include "engine/base/value.h"
#include "engine/system/files.h"

#include <fmt/format.h>

void Preferences::SetUp(const std::string& path) {
    file = path;
    Guard(nullptr, "preferences", [&] {
        if (const auto text = ReadFile(file)) Read(ParseJson(*text), values, {file});
    });
}

void Preferences::Save() {
    Json text{"{"};
    for (const auto& [key, value] : values) {
        text.text += text.text.size() > 1 ? ",\n" : "\n";
        Write(text, key);
        text.text += ": ";
        Write(text, value);
    }
    try {
        WriteInFolder(file, text.text + "\n}\n", DiskWrite::Later);
        isUnsaved = false;
    } catch (const std::exception& error) {
        if (!std::exchange(isUnsaved, true)) LogMistake(nullptr, "preferences", error);
    }
}

Preferences::~Preferences() {
    if (isUnsaved) Save();  // by now there may be room
}

template <class T>
static T Get(const std::string* value, const T& otherwise) {
    T result = otherwise;
    if (value) Guard(nullptr, "preferences", [&] { Read(Value(*value), result, {}); });
    return result;
}

bool Preferences::Has(const std::string& key) { return Service<Preferences>().values.Find(key); }

float Preferences::GetFloat(const std::string& key, float otherwise) {
    return Get(Service<Preferences>().values.Find(key), otherwise);
}

int Preferences::GetInt(const std::string& key, int otherwise) {
    return Get(Service<Preferences>().values.Find(key), otherwise);
}

std::string Preferences::GetText(const std::string& key, const std::string& otherwise) {
    return Get(Service<Preferences>().values.Find(key), otherwise);
}

void Preferences::Set(const std::string& key, const std::string& value) {
    Preferences& all = Service<Preferences>();
    if (const std::string* old = all.values.Find(key); old && *old == value) return;
    all.values[key] = value;
    all.Save();
}

void Preferences::Set(const std::string& key, float value) { Set(key, fmt::to_string(value)); }
void Preferences::Set(const std::string& key, int value) { Set(key, fmt::to_string(value)); }

void Preferences::Remove(const std::string& key) {
    Preferences& all = Service<Preferences>();
    if (all.values.Remove(key)) all.Save();
}
