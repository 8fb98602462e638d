#include "framework/core/border.h"
#include "framework/core/kit.h"
#include "framework/platform/echo.h"
#include "framework/toolkit.h"

#include <algorithm>
#include <chrono>

namespace Brindlekit {

static constexpr double interval = 2.5, longestPing = 1.5;  // seconds
static constexpr int timedOut = 111;

static double Time() {
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

struct XFPingTester::Inner : std::enable_shared_from_this<XFPingTester::Inner> {
    explicit Inner(XFPingTester& tester) : tester(tester) {}
    XFPingTester& tester;  // lives as long as we do, but for what comes later
    std::shared_ptr<Echo> echo;
    int timer = 0, listener = 0;
    std::uint16_t sequence = 0;
    double sendTime = 0;
    bool isWanted = false;  // until the host is found

    void Report(double milliseconds, const std::optional<Error>& error) {
        Tell(tester.delegate, &XFPingDelegate::didPingSucccessWithHostName, tester.hostName,
             static_cast<float>(milliseconds), error);
    }
    void Fail(const char* what, const std::string& reason) {
        Log("hostname:" + tester.hostName + ", " + what + "--->" + reason);
        Report(0, Error{.domain = "NSPOSIXErrorDomain", .code = 1, .description = reason});
    }

    void Start() {
        isWanted = true;
        TheKit().beside.Do([host = tester.hostName, self = weak_from_this()]() -> std::function<void()> {
            std::string reason;
            auto opened = Echo::Open(host, reason);
            return [=] {
                if (const auto inner = self.lock()) inner->Started(opened, reason);
            };
        });
    }
    void Started(std::shared_ptr<Echo> opened, const std::string& reason) {
        if (!isWanted) return;
        Stop();
        echo = std::move(opened);
        if (!echo) {
            Fail("ping失败", reason);
            return;
        }
        timer = TheKit().timers.Every(interval, [this] { SendPingData(); });
        listener = TheKit().timers.Every(0.01, [this] { Listen(); });
    }
    void Stop() {
        isWanted = false;
        for (int* each : {&timer, &listener}) TheKit().timers.Cancel(std::exchange(*each, 0));
        echo.reset();
    }

    void SendPingData() {
        const std::uint16_t number = sequence++;
        sendTime = Time();
        if (!echo->Send(number)) {
            Fail("发包失败", "it could not be sent");
            return;
        }
        tester.pingItems.push_back({number});
        TheKit().timers.After(longestPing, [self = weak_from_this(), number] {
            if (const auto inner = self.lock(); inner && inner->Forget(number)) {
                Log("hostname:" + inner->tester.hostName + ", 超时---->");
                inner->Report(0, Error{.domain = "NSURLErrorDomain", .code = timedOut, .description = "timed out"});
            }
        });
    }
    bool Forget(std::uint16_t number) {
        return std::erase_if(tester.pingItems, [&](const XFPingItem& each) { return each.sequence == number; }) > 0;
    }
    void Listen() {
        const auto self = shared_from_this();  // whoever hears the answer may need us no more
        while (const auto reply = echo ? echo->Receive() : std::nullopt) {
            Forget(reply->sequence);
            Report((reply->time - sendTime) * 1000, {});
        }
    }
};

XFPingTester::XFPingTester(std::string hostName)
    : hostName(std::move(hostName)),
      inner(std::make_shared<Inner>(*this)) {}
XFPingTester::~XFPingTester() {
    if (IsRunning()) inner->Stop();
}
void XFPingTester::startPing() { inner->Start(); }
void XFPingTester::stopPing() { inner->Stop(); }
bool XFPingTester::isPinging() const { return inner->timer != 0; }

}
