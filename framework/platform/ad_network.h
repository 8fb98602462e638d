#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

// A loaded ad. It can be shown once.
struct LoadedAd {
    std::string unitId = {}, network = {}, responseId = {};
    Json metadata = Json::object();
    bool isUsed = false, hasAppeared = false;
};

struct AdValue {  // what an impression has earned
    double value = 0;
    std::string currencyCode = "USD";
    int precision = 0;
};

// Sells ads. Here, one is ready half a second after it was asked for. The settings tell what it earns, and which unit ids
// fail.
class AdNetwork {
public:
    using Loaded = std::function<void(const std::shared_ptr<LoadedAd>& ad, const std::string& error)>;
    virtual ~AdNetwork() = default;

    virtual void Start(std::function<void()> done);
    virtual void Load(const std::string& unitId, Loaded loaded);
    virtual AdValue Earned(const LoadedAd& ad) const;  // by the impression that there was just now
};

}
