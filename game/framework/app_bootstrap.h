#pragma once

#include <string>

// What concerns the program as a whole: its last save, its version, and the log of those who build it. Its start stands
// in app/start_up.cpp.
class AppBootstrap {
public:
    // Services write what they still hold in memory. Runs when the game is paused or ends, and before anything that
    // needs the whole save.
    static void SaveOnPause();

    static int ParseVersionNumber(const std::string& version);  // "1.2.3" is 123, and "1.10.25" is 110
    static int GetVersionCode();                                // of the running game
    static bool CheckVersionCode();                             // false when a newer version ran here before

    // The log of what happens, beside that of mistakes, which is always on.
    static void SetDebugLog(bool on);
    static void ScheduleDebugLogOff(float seconds);  // from then on, Escape three times in a row switches it
};
