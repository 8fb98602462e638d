#pragma once

#include "engine/base/services.h"
#include "game/data/player/registry.h"

// A feature that wears a "new" mark until the player has seen it.
struct NoticeRow : ConfigRow {
    enum Readers { Nobody, NewPlayers, KnownPlayers };
    int initialState = Nobody;  // for whom it is new: new players, or those who had the game before this row came
};

struct NoticeRecord : RegistryRecord<NoticeRow> {
    enum State : std::uint8_t { Undecided, New, Known };
    bool seen = false;
    State state = Undecided;  // decided at the first start that knows the row, and then for good
};

// Tells a fresh install from one that has been updated, and keeps the marks of new features.
class SavedDataManager {
public:
    void SetUp();  // after ResourceVersion

    static bool IsNew(const std::string& notice);
    static void MarkSeen(const std::string& notice);

    // The major number of the data files at the first start, now, and before it changed last.
    static int GetFirstVersion() { return Service<SavedDataManager>().firstVersion; }
    static int GetCurrentVersion() { return Service<SavedDataManager>().currentVersion; }
    static int GetPreviousVersion() { return Service<SavedDataManager>().previousVersion; }

private:
    void UpdateVersion();

    SavedValue<bool> isFirstRun{"first_run"};
    SavedValue<int> firstVersion{"first_version"};
    SavedValue<int> currentVersion{"current_version"};
    SavedValue<int> previousVersion{"previous_version"};
};
