#pragma once

#include "engine/base/ordered_map.h"
#include "engine/base/services.h"

#include <string>

// Small settings of this machine, such as volumes: one text file in the data folder, written when one changes. What the disk
// doesn't take counts as long as the game runs, and is written with the next change, or in the end.
class Preferences {
public:
    ~Preferences();
    void SetUp(const std::string& file);

    static bool Has(const std::string& key);
    static float GetFloat(const std::string& key, float otherwise = 0);
    static int GetInt(const std::string& key, int otherwise = 0);
    static std::string GetText(const std::string& key, const std::string& otherwise = "");
    static void Set(const std::string& key, float value);
    static void Set(const std::string& key, int value);
    static void Set(const std::string& key, const std::string& value);
    static void Remove(const std::string& key);

private:
    void Save();

    std::string file;
    bool isUnsaved = false;
    OrderedMap<std::string, std::string> values;
};
