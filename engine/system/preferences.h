#pragma once

#include "engine/base/ordered_map.h"
#include "engine/base/services.h"

#include <string>

// Small settings of this machine, such as volumes: one text file in the data folder, written when one changes.
class Preferences {
public:
    void SetUp(const std::string& file);

    static bool Has(const std::string& key);
    static float GetFloat(const std::string& key, float otherwise = 0);
    static int GetInt(const std::string& key, int otherwise = 0);
    static std::string GetText(const std::string& key, const std::string& otherwise = "");
    // Throw when the file can't be written.
    static void Set(const std::string& key, float value);
    static void Set(const std::string& key, int value);
    static void Set(const std::string& key, const std::string& value);
    static void Remove(const std::string& key);

private:
    void Save() const;

    std::string file;
    OrderedMap<std::string, std::string> values;
};
