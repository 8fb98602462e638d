#pragma once

#include <string>

// The start of the game, its version, and the log of those who build it. What starts, reloads and saves, and in which
// order, stands in app/start_up.cpp.
class AppBootstrap {
public:
    static void Init();         // every service gets ready
    static void LoadAll();      // a moment later: they read their saved state again
    static void SaveOnPause();  // also at the end, and whenever a save must be complete

    static int ParseVersionNumber(const std::string& version);  // "1.2.3" is 123, and "1.10.25" is 110
    static int GetVersionCode();                                // of the running game
    static bool CheckVersionCode();                             // false when a newer version ran here before

    // The log of what happens, beside that of mistakes, which is always on.
    static void SetDebugLog(bool on);
    static void ScheduleDebugLogOff(float seconds);  // from then on, Escape three times in a row switches it
};
