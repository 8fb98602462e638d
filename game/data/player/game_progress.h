#pragma once

#include "game/save/keyed_value.h"
#include "game/save/saved_value.h"

// An ability that the hero owns in this run.
struct OwnedItem {
    int count = 0;
    int amount = 0;  // what the mode bonuses 10001 to 20005 have added up to
    float floatAmount = 0;
};

// The run as it is saved, so that it survives a restart: single numbers under keys of their owners, and a few lists.
class GameProgress {
public:
    void Reload();

    static void SetInt(const std::string& key, int value) { SaveStore::Save(key, value); }
    static int GetInt(const std::string& key) { return SaveStore::Load<int>(key); }
    static void SetFlag(bool value);  // a run can be continued
    static bool GetFlag();
    static void SaveLevelState();  // the lists below, whenever a room is entered or left, or an ability or skill comes

    void ClearCounter();

    KeyedValue<std::string, std::vector<int>> ownedItems{"run_owned_items"};  // in the order of gain
    KeyedValue<std::string, OrderedMap<int, OwnedItem>> itemCounts{"run_item_counts"};
    KeyedValue<std::string, OrderedMap<int, int>> skills{"run_skills"};  // counts by id
    KeyedValue<std::string, std::vector<int>> visitedRooms{"run_visited_rooms"};
    KeyedValue<std::string, std::vector<int>> recentBosses{"run_recent_bosses"};
    KeyedValue<std::string, std::vector<int>> chapterSequence{"run_chapter_sequence"};

    SavedValue<int> counter{"run_counter"};
    int counterValue = 0;        // the score query after a death: 0 open, 1 answered, 2 failed
    bool counterActive = false;  // a saved run is being continued,
    bool startFlag = true;       // and its half-played room is still to be restored
};
