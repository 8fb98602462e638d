#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

enum class NetworkStatus { Unknown = -1, NotReachable, Cellular, WiFi };

// The machine's way into the network, by the kernel's routes. Nobody knows it before Start.
class Reachability {
public:
    virtual ~Reachability() = default;

    void Start();  // looks every few seconds from now on
    NetworkStatus Status() const { return status; }
    std::function<void()> onChange;

    virtual NetworkStatus Look() const;
    virtual std::string RadioTechnology() const { return ""; }  // of a modem, as "CTRadioAccessTechnologyLTE"
    virtual std::string Interface() const;                      // the one that leads out; empty when there is none
    virtual Text AccessPoint() const { return {}; }             // of a wireless network

private:
    NetworkStatus status = NetworkStatus::Unknown;
    bool isStarted = false;
};

}
