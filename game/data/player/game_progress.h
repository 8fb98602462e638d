#pragma once

#include <string>

// An ability that the hero owns in this run.
struct OwnedItem {
    int count = 0;
    int amount = 0;  // what the mode bonuses 10001 to 20005 have added up to
    float floatAmount = 0;
};

// The run as it is saved, so that it survives a restart at any moment. Everybody may ask for it, so it is declared down
// here, while what it does stands in game/level/run_record.cpp.
class GameProgress {
public:
    static bool GetFlag();  // a run can be continued

    static void NewGame();         // nothing is left of the last run
    static void Load();            // all that a run changes is again as it was saved
    static void SaveLevelState();  // when something has changed; the scene of a run calls it in every frame

private:
    std::string lastSave;
};
