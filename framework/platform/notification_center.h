#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

// The desktop's notices. Each waits as a timer of the user's systemd, which calls notify-send.
class NotificationCenter {
public:
    using Done = std::function<void(const Text& error)>;
    virtual ~NotificationCenter() = default;

    virtual void Add(const std::string& id, const std::string& title, const std::string& body, double date, Done done);
    virtual void Remove(const std::string& id);
    virtual void RemoveAll();
    virtual void Pending(std::function<void(const std::vector<std::string>& ids)> done);
    virtual void IsAllowed(std::function<void(bool)> done);

    static double Now();  // by the clock of the machine, which will show them. Ours may be another one
};

}
