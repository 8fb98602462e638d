#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

struct SignedIn {
    std::string id = {}, name = {}, email = {}, picture = {};
};

// The services that say who a player is. Here he says it himself: he is who uses this computer, or he doesn't want to.
class SignIn {
public:
    virtual ~SignIn() = default;

    virtual void Ask(std::function<void(bool yes)> answered);
    virtual SignedIn Player(const std::string& idKey) const;  // each provider has its own id of him
};

std::string NameOfUser();  // as the desktop shows it

}
