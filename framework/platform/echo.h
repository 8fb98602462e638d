#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

// Sends small packets to a machine, which sends them back. Through the kernel's ping sockets, which need no rights.
class Echo {
public:
    static std::shared_ptr<Echo> Open(const std::string& host, std::string& reason);  // slow; none: see the reason
    ~Echo();

    bool Send(std::uint16_t sequence) const;
    struct Reply {
        std::uint16_t sequence;
        double time;  // seconds since 1970, when it arrived
    };
    std::optional<Reply> Receive() const;  // none has come yet

private:
    Echo(int socket, bool isNewer) : socket(socket), isNewer(isNewer) {}
    const int socket;
    const bool isNewer;  // the longer addresses
};

}
