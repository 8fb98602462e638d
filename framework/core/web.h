#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

// Error codes of this platform's web calls. The publisher's servers and games know them from their other platforms.
enum class WebFault {
    TimedOut = -1001,
    NoServer = -1004,
    Lost = -1005,
    Offline = -1009,
    BadStatus = -1011,
    NoFile = -1100,
    NotSecure = -1200,
    Unreadable = 3840
};
Error MakeError(WebFault fault, const std::string& description);

// Talks to web servers beside the game. Certificates are always checked. Plain HTTP leads to this machine alone, and to
// the log address of debug mode.
class Web {
public:
    using Done = std::function<void(const WebReply& reply, const std::optional<Error>& error)>;

    explicit Web(const Options& options);
    ~Web();  // ends what still runs

    void Send(WebCall call, Done done, std::function<void(double part)> progress = {});
    void Deliver();
    void Clear() { transfers.clear(); }
    void FinishLast(double seconds);  // waits until the last call is answered, so long at most

    std::function<void()> onUnheard;  // for what is sent while it is set: no server has got it, or could do its work

    static constexpr std::size_t longestBody = 4 << 20;

private:
    struct Transfer;
    struct Worker;
    const Options& options;
    std::vector<std::shared_ptr<Transfer>> transfers;  // in the order of Send
    std::unique_ptr<Worker> worker;                    // from the first call on
};

// Whatever an address can't have becomes %20 and its like.
std::string Escaped(const std::string& address, std::string_view allowed = "-._~!$&'()*+,;=:@/?%[]");
std::string HostOf(const std::string& address);        // where a call would go; empty when it is no address
std::string WithoutQuery(const std::string& address);  // as logs show it: one of them carries a token

}
