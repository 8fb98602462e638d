#pragma once

#include "game/online/http_client.h"
#include "game/save/saved_value.h"

#include <map>

struct TrackerReply {
    int code = 0;  // 0: it failed
    std::string message = {};

    static TrackerReply Parse(const std::string& text);
};

// What the tracking server is told of an installation.
struct TrackerRegistration {
    std::string deviceId = {};
    int typeCode = 2, secondCode = 1;

    std::map<std::string, std::string> ToParams() const;
};

// Tells the tracking server of an installation, and then of its sessions, videos and reviews. It never registers by itself:
// only the developers' window does. Without an address or its two keys, or before that, it is silent.
class InstallTracker {
public:
    using Parameters = std::map<std::string, std::string>;

    static bool IsEnabled();
    static bool IsRegistered() { return Service<InstallTracker>().registered; }
    static void Register(const TrackerRegistration& registration);

    static void ReportSessionStart() { Report("session"); }
    static void ReportAdShow() { Report("video_shown"); }
    static void ReportAdReward() { Report("video_completed"); }
    static void ReportReview() { Report("review"); }

    TrackerReply lastReply;  // to the registration

private:
    static void Report(const std::string& path);
    static void Send(const std::string& path, Parameters parameters,
                     std::function<void(const TrackerReply&)> done = {});
    static Parameters AddCommonParams(Parameters parameters);
    void OnRegistered(const TrackerRegistration& registration, const TrackerReply& reply);

    SavedValue<bool> registered{"tracker_registered"};
    SavedValue<std::string> deviceId{"tracker_device"};
    SavedValue<int> typeCode{"tracker_type"};
    bool inFlight = false;  // a registration
};
