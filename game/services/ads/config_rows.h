#pragma once

#include "engine/base/assets.h"
#include "game/save/serializable.h"
#include "game/services/ads/ad_placement_list.h"

#include <map>

// How the ad configuration is written: assets/ads has four files.
struct AdTriggerRow {
    std::string list;  // a number, or one for each version: see AppBootstrap::SelectVersionText
};

struct AdHeaderRow {
    int minVersion = 0, version = 0, extraValue = 0;
    std::string texts;  // a KeyValueTable
};

// Lines of "key:value". The first of a key counts.
struct KeyValueTable {
    std::map<std::string, std::string> values;
    void Parse(const std::string& text) {
        values.clear();
        for (std::size_t at = 0; at < text.size();) {
            const std::size_t end = std::min(text.find_first_of("\r\n", at), text.size()), mark = text.find(':', at);
            if (mark < end) values.emplace(text.substr(at, mark - at), text.substr(mark + 1, end - mark - 1));
            at = end + 1;
        }
    }
};

template <class T>
void ReadAdConfig(const std::string& section, T& rows) {
    Service<Assets>().LoadInto(rows, "ads/" + section + ".json");
}

// A newer one from the server. Its parts belong together, so they are saved as one.
struct ServerAdConfig {
    int minVersion = 0, version = 0, extraValue = 0;  // version 0: there is none
    SerializableMap<OrderedMap<std::string, AdTriggerRow>> triggers = {};
    SerializableMap<OrderedMap<int, AdPlacementList>> lists = {};
    SerializableMap<OrderedMap<int, AdPlacement>> placements = {};
};
