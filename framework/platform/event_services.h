#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

// The four services for events. Here they keep everything to themselves; with the debug log on, one sees what they get.
class EventServices {
public:
    enum class Service { Umeng, Firebase, AppsFlyer, Facebook };
    virtual ~EventServices() = default;

    virtual void Send(Service service, const std::string& event, const Json& parameters,
                      std::optional<double> valueToSum = {});
    virtual void Purchase(double amount, const std::string& currency, const Json& parameters);  // of Facebook alone
    virtual void Start(Service service, const std::string& key, const std::string& channel);
    virtual void BecameActive();                // the program; Facebook alone wants to know
    virtual std::string IntegrationId() const;  // of Umeng; random, made once

    // Firebase's values that can be changed from afar: here, those of the settings. None: they could not be fetched.
    virtual void Fetch(std::function<void(const std::optional<Json>& values)> done);
};

}
