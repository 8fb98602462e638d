#pragma once

#include <string>

// What the platform tells the program, and the program the publisher's services: its start, links that it was opened with,
// notices from afar. Each of the two hands on what concerns it.
class AdmobSorrelMobileAppController {
public:
    virtual ~AdmobSorrelMobileAppController() = default;
    virtual bool didFinishLaunchingWithOptions();
    virtual void didReceiveRemoteNotification(const std::string& json);
    bool continueUserActivity(const std::string& address);
    bool openURL(const std::string& address);
};

class QorvAppController : public AdmobSorrelMobileAppController {
public:
    bool didFinishLaunchingWithOptions() override;  // and starts the report of crashes
};
