#include "game/online/reports/net_check.h"
#include "engine/system/files.h"
#include "game/framework/app_bootstrap.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/uptime_clock.h"
#include "game/online/consent.h"
#include "game/online/http_client.h"

#include <fmt/format.h>

#include <charconv>

static std::int64_t Uptime() { return UptimeClock::NowMs() / 1000; }

void NetCheck::SetUp() {
    SetTimeBase(UnixNow() - Uptime());
    CheckTime();
}

void NetCheck::CheckTime() {
    const std::string address = Consent::Address(&AppSettingsRow::timeUrl);
    if (address.empty() || !Application::IsOnline()) return CheckLater(60);
    HttpClient().Get({}, address, {}, [this](const WebRequestHandle& reply) { OnTimeReply(reply); });
}

void NetCheck::CheckLater(float seconds) {
    PerFrameCallbacker::AddTimer(
        {}, [this] { CheckTime(); }, false, seconds);
}

void NetCheck::OnTimeReply(const WebRequestHandle& reply) {
    if (reply.HasError()) {
        LogNote("time server: " + reply.ErrorText());
        return CheckLater(10);
    }
    const std::string text = reply.body.substr(0, reply.body.find('.'));
    std::int64_t serverTime = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), serverTime);
    if (error != std::errc() || end != text.data() + text.size())
        return Log(fmt::format("time server: this is no time: {:.40}", reply.body));
    const std::int64_t localTime = UnixNow(), drift = localTime - serverTime;
    LogNote(fmt::format("time server: {}, and here it is {}", serverTime, localTime));
    SetTimeBase((drift < 300 ? localTime : serverTime) - Uptime());
    ReportDrift(drift);
}

void NetCheck::ReportDrift(std::int64_t seconds) {
    onDrift.Send(seconds > 600 ? "over_600" : seconds > 300 ? "over_300" : "normal");
}

std::int64_t NetCheck::UnixNow() { return std::llrint(Service<Clock>().date); }

std::int64_t NetCheck::Now() {
    const std::int64_t anchored = Service<NetCheck>().timeBase + Uptime(), local = UnixNow();
    return anchored > local + 60 ? anchored : local;
}

std::string NetCheck::FileMd5(const std::string& path) {
    const auto bytes = ReadFile(path);
    if (!bytes) throw std::runtime_error("there is no file " + path);
    return AppBootstrap::Md5Hex(*bytes);
}
