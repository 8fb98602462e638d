#pragma once

#include "engine/base/services.h"
#include "engine/base/signal.h"

#include <cstdint>

struct WebRequestHandle;

// Asks a time server once how wrong the clock of this machine is, which tells who turns it. All times are seconds since
// 1970. TrustedClock is the time that counts in the game.
class NetCheck {
public:
    void SetUp();

    static std::int64_t UnixNow();  // as the machine has it
    static std::int64_t Now();      // as the machine has it, unless its clock has been put back by more than a minute
    static void SetTimeBase(std::int64_t seconds) { Service<NetCheck>().timeBase = seconds; }
    static std::string FileMd5(const std::string& path);  // throws when there is no such file

    Signal<const std::string&> onDrift;  // "normal", "over_300" or "over_600": seconds by which the clock is ahead

private:
    void CheckTime();
    void CheckLater(float seconds);
    void OnTimeReply(const WebRequestHandle& reply);
    void ReportDrift(std::int64_t seconds);

    std::int64_t timeBase = 0;  // when the machine was switched on
};
