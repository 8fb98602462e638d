#pragma once

#include "engine/base/services.h"
#include "game/data/tables/json_field.h"

// assets/config.json: settings of the program itself, read once.
class AppConfigJson {
public:
    void SetUp();

    static JsonField Get(const std::string& key) { return Service<AppConfigJson>().root.Get(key); }
    static JsonField GetPlatformValue(const std::string& key) { return Get(key).Get("desktop"); }

    JsonField root;
};
