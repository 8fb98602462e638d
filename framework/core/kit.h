#pragma once

#include "framework/core/beside.h"
#include "framework/core/border.h"
#include "framework/core/timers.h"
#include "framework/core/user_defaults.h"
#include "framework/core/web.h"

#include <set>
#include <typeindex>

namespace Brindlekit {

// All that there is between Start and End.
class Kit {
public:
    explicit Kit(Options options);
    ~Kit() { Stop(); }
    void Stop();  // writes what is to be written; no more timers and answers

    Options options;
    const Json settings;
    std::string gameSecret;  // is in no file and in no log line
    Timers timers;
    Beside beside, writing;  // the second is for our own files alone: the player's disk may sleep
    UserDefaults defaults;
    Web web;
    std::vector<std::function<void(Moment)>> moments;  // who wants to know what the program goes through
    std::function<void(const Json& mistake)> crashGuard;
    std::set<std::string> loggedOnce;
    std::vector<std::pair<std::string, std::function<void()>>> waiting;  // for consent or the network, by name
    bool willTryAgain = false;                                           // those that wait for the network
    static constexpr double firstPause = 5;                              // seconds
    double tryAgainAfter = firstPause;                                   // longer each time, until the trouble is over
    int endOfTrouble = 0;                                                // a timer

    // Managers, and what stands in for the platform.
    std::vector<std::pair<std::type_index, std::shared_ptr<void>>> parts;
};

Kit& TheKit();  // throws when nothing runs
int Life();     // a new number after each end

// The only one of its kind. It is made when somebody asks for it.
template <class T>
T& Shared() {
    auto& parts = TheKit().parts;
    for (const auto& [type, part] : parts)
        if (type == typeid(T)) return *static_cast<T*>(part.get());
    const auto part = std::make_shared<T>();
    parts.emplace_back(typeid(T), part);
    return *part;
}

// Takes the place of a stand-in: what a test does.
template <class T>
void Replace(std::shared_ptr<T> with) {
    auto& parts = TheKit().parts;
    std::erase_if(parts, [](const auto& each) { return each.first == typeid(T); });
    parts.emplace_back(typeid(T), std::move(with));
}

// A call that does nothing once the library has ended, and whose mistakes stay its own. For everything that is handed out.
template <class Call>
auto Outlive(Call call) {
    return [life = Life(), call = std::move(call)](auto&&... values) {
        if (life == Life()) Border("callback", [&] { call(values...); });
    };
}

// An answer: the first one counts.
template <class Call>
auto Once(Call call) {
    return Outlive([isAnswered = std::make_shared<bool>(false), call = std::move(call)](auto&&... values) {
        if (!std::exchange(*isAnswered, true)) call(values...);
    });
}

// For what must reach a server once in each start: now, or as soon as the player has agreed and there is a network. Of each
// name the last counts.
void WhenAllowed(const std::string& name, std::function<void()> call);

std::string Setting(const char* name);  // a text; empty when it isn't set

void Log(const std::string& line);
void LogOnce(const std::string& line);
void LogFailure(const std::string& line, const Error& error);  // of the web; that there is none is said once
void LogDebug(const std::string& line);                        // while LocalDataM::needDebugLog is set

// JSON has at most 100 levels here: deeper ones would overflow the stack when they are written.
std::optional<Json> ParseJson(const std::string& text);
std::string WriteJson(const Json& value, int indent = -1);

bool IsUtf8(const std::string& text);
std::string MakeId();  // "0b2f6a1e-…", another one each time

}
