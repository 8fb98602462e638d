#pragma once

#include "game/save/saved_value.h"

// Something about this installation that doesn't fit, and waits until it does.
struct PendingNotice {
    enum Kind { ServerIsAhead = 1 };  // others may come from other checks
    int kind = 0;
    std::string text;
};

// Notices when a save goes on at a computer that didn't begin it. Then it asks the server how far this player was, and keeps a
// notice until his save is as far. Without a server it stays silent.
class InstallIdentity {
public:
    void SetUp();  // after the services that it asks

    static bool CheckDataVersion(bool report);  // false: the save knows newer data than this program has
    static void CheckDevice();
    static void Start();  // the checks, and a look at what is pending

    static void AddPending(const PendingNotice& notice);  // the last one of its kind counts
    static bool HasPending() { return Service<InstallIdentity>().pendingNotices.Value().Count() > 0; }
    static std::vector<PendingNotice> GetPending();
    std::function<bool(const PendingNotice&)> pendingHandler;  // is one of another kind dealt with?

private:
    static void OnServerNumber(const std::string& device, int number);
    static void ProcessPending();
    static bool IsDealtWith(const PendingNotice& notice);
    static void MarkHandled(const std::string& device);

    SavedValue<int> dataVersion{"data_version"};    // major, as last seen
    SavedValue<int> serverNumber{"server_number"};  // the highest one that it told
    SavedSet<std::string> handledDeviceIds{"handled_devices"};
    SavedDictionary<int, PendingNotice> pendingNotices{"pending_notices"};  // by kind
    bool checkRunning = false, processScheduled = false;
};
