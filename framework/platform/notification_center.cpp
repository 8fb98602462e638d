#include "framework/platform/notification_center.h"
#include "framework/core/kit.h"
#include "framework/platform/command.h"

#include <fmt/format.h>

#include <chrono>
#include <cmath>
#include <sstream>

namespace Brindlekit {

// Each notice has a unit of its own: "lumbrook-notice-37". Its id stands there as hex, so that it can be anything.
static std::string Prefix() { return TheKit().options.identifier + "-notice-"; }

static std::string UnitOf(const std::string& id) {
    std::string unit = Prefix();
    for (const char each : id) unit += fmt::format("{:02x}", static_cast<unsigned char>(each));
    return unit;
}

static std::string IdOf(const std::string& unit, const std::string& prefix) {
    std::string id;
    for (std::size_t i = prefix.size(); i + 1 < unit.size() && std::isxdigit(static_cast<unsigned char>(unit[i]));
         i += 2)
        id += static_cast<char>(std::stoi(unit.substr(i, 2), nullptr, 16));
    return id;
}

static std::string Replaced(std::string text, std::string_view what, std::string_view with) {
    for (std::size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size())
        text.replace(at, what.size(), with);
    return text;
}

// systemd would take $NAME for a variable, notify-send \n for a new line in the body, and the desktop <b> for markup.
static std::string Literal(const std::string& text) { return Replaced(text, "$", "$$"); }
static std::string LiteralBody(std::string text) {
    for (const auto& [what, with] : {std::pair("\\", "\\\\"), {"&", "&amp;"}, {"<", "&lt;"}, {">", "&gt;"}})
        text = Replaced(text, what, with);
    return Literal(text);
}

static void Stop(const Runner& run, const std::string& timers) { run({"systemctl", "--user", "stop", timers}); }

double NotificationCenter::Now() {
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void NotificationCenter::Add(const std::string& id, const std::string& title, const std::string& body, double date,
                             Done done) {
    const std::string unit = UnitOf(id);
    const std::vector<std::string> words = {"systemd-run",
                                            "--user",
                                            "--quiet",
                                            "--collect",
                                            "--unit=" + unit,
                                            "--timer-property=AccuracySec=1s",
                                            "notify-send",
                                            "--app-name=" + Literal(TheKit().options.name),
                                            "--",
                                            Literal(title.empty() ? TheKit().options.name : title),  // it needs one
                                            LiteralBody(body)};
    TheKit().beside.Do([=, run = TheRunner()]() -> std::function<void()> {
        Stop(run, unit + ".timer");
        auto timer = words;  // one for a moment that has passed, while a disk had to wake up, would never go off
        timer.insert(timer.begin() + 1, fmt::format("--on-calendar=@{:.0f}", std::max(date, std::ceil(Now() + 1))));
        const CommandResult result = run(timer);
        const std::string reason = result.output.empty() ? "there is no systemd for this user" : result.output;
        return [=] { done(result.code == 0 ? Text() : Text(reason)); };
    });
}

void NotificationCenter::Remove(const std::string& id) {
    TheKit().beside.Do([unit = UnitOf(id), run = TheRunner()]() -> std::function<void()> {
        Stop(run, unit + ".timer");
        return {};
    });
}

void NotificationCenter::RemoveAll() {
    TheKit().beside.Do([prefix = Prefix(), run = TheRunner()]() -> std::function<void()> {
        Stop(run, prefix + "*.timer");
        return {};
    });
}

void NotificationCenter::Pending(std::function<void(const std::vector<std::string>&)> done) {
    TheKit().beside.Do([prefix = Prefix(), run = TheRunner(), done = std::move(done)]() -> std::function<void()> {
        std::istringstream lines(
            run({"systemctl", "--user", "list-units", "--plain", "--no-legend", prefix + "*.timer"}).output);
        std::vector<std::string> ids;
        for (std::string line; std::getline(lines, line);)
            if (line.starts_with(prefix)) ids.push_back(IdOf(line, prefix));
        return [=] { done(ids); };
    });
}

void NotificationCenter::IsAllowed(std::function<void(bool)> done) {
    TheKit().beside.Do([run = TheRunner(), done = std::move(done)]() -> std::function<void()> {
        const bool isThere =
            run({"systemctl", "--user", "show-environment"}).code == 0 && run({"notify-send", "--version"}).code == 0;
        return [=] { done(isThere); };
    });
}

}
