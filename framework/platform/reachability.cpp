#include "framework/platform/reachability.h"
#include "framework/core/border.h"
#include "framework/core/kit.h"

#include <fstream>
#include <sstream>

namespace Brindlekit {

void Reachability::Start() {
    const auto look = [this] {
        if (const NetworkStatus last = std::exchange(status, Look()); last != status && onChange)
            Border("network", onChange);
    };
    look();
    if (!std::exchange(isStarted, true)) TheKit().timers.Every(5, look);
}

// The kernel lists its ways: by interface and target, and the other way round for the newer addresses.
std::string Reachability::Interface() const {
    std::ifstream routes("/proc/net/route"), newerRoutes("/proc/net/ipv6_route");
    std::string line, name, target;
    while (std::getline(routes, line))
        if (std::istringstream(line) >> name >> target && target == "00000000") return name;
    while (std::getline(newerRoutes, line)) {
        std::istringstream words(line);
        words >> target;
        while (words >> name) {
        }
        if (target == std::string(32, '0') && name != "lo") return name;
    }
    return "";
}

NetworkStatus Reachability::Look() const {
    const std::string name = Interface();
    if (name.empty()) return NetworkStatus::NotReachable;
    return name.starts_with("ww") || name.starts_with("ppp") ? NetworkStatus::Cellular : NetworkStatus::WiFi;
}

}
