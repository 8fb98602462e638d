#pragma once

// What the borders catch is written down for the player, too: he can send it along when he tells us of a fault.
class CrashReportHook {
public:
    static void EnableOnce();  // when the program starts
};
