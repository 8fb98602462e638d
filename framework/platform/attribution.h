#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

// Where this installation comes from. Nobody knows here, so it came by itself: it is "Organic".
class Attribution {
public:
    virtual ~Attribution() = default;

    virtual void Start();                  // tells soon after the first call
    virtual std::string DeviceId() const;  // random, made once
    virtual void OpenUrl(const std::string& /*address*/) {}

    std::function<void(const Json& conversionData)> onConversionData;
    std::function<void(const std::string& reason)> onFailure;

protected:
    bool isStarted = false;
};

}
