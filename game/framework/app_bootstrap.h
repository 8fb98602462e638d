#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

struct ResponseInfo;

// What concerns the program as a whole: its last save, its version, the log of those who build it, and a few helpers of
// those who talk to servers. Its start stands in app/start_up.cpp.
class AppBootstrap {
public:
    // Services write what they still hold in memory. Runs when the game is paused or ends, and before anything that
    // needs the whole save.
    static void SaveOnPause();
    static double GetPlayTimeSeconds();  // of all starts together

    // Whatever the services have read has been replaced, tables or the save: the game begins anew, and reads it all.
    static void LoadAll();

    static int ParseVersionNumber(const std::string& version);  // "1.2.3" is 123, and "1.10.25" is 110
    static int GetVersionCode();                                // of the running game
    static bool CheckVersionCode();                             // false when a newer version ran here before
    static std::optional<std::string> VersionOf(std::string_view archive);  // who wrote it; none: it is no whole save
    // Is it a whole save of this game, which no newer version wrote?
    static bool CanPlay(std::string_view archive);
    static bool IsNewer(const std::string& version, const std::string& than);  // part by part: 1.10.25 than 1.9.0
    // A setting may differ by version: of "byVersion;1.2.0:a;default:b" version 1.2.0 gets "a" and every other one "b".
    static std::string SelectVersionText(const std::string& text);

    // Asks a server whether the tables and texts in force may count: 0 it didn't answer, 1 they may, 2 they don't or nobody
    // knows; then it may tell of a newer game. Written in game/online/update.
    static void CheckResourceVersion(const std::function<void(int result, const ResponseInfo* newer)>& done);

    // The log of what happens, beside that of mistakes, which is always on.
    static void SetDebugLog(bool on);
    static void ScheduleDebugLogOff(float seconds);  // from then on, Escape three times in a row switches it

    // 32 hexadecimal digits, as servers expect them in signatures; some want capital ones.
    static std::string Md5Hex(std::string_view bytes, bool capitals = false);

    // With everything below it. False when something could not be copied; then the rest may be missing, too. A source
    // that does not exist counts as empty. `copied` gets the paths of the files that were copied.
    static bool CopyDirectory(const std::string& source, const std::string& target, bool overwrite,
                              std::vector<std::string>* copied = nullptr);
};
