#pragma once

#include "engine/base/signal.h"
#include "engine/scene/component.h"

struct RewardedVideoState {
    std::string first, second, third;  // the unit id, and whether one is ready
};

// Hears what becomes of each call to the publisher's services, and tells whoever wants to know. Its methods have the names
// of the messages: native/answers.h lists them.
class SdkCallbacks : public Component {
public:
    static constexpr auto name = "SorrelMobile";
    static SdkCallbacks& Instance();  // made when it is first asked for
    static bool IsInstance(const SdkCallbacks& callbacks) { return &callbacks == &Instance(); }

    using States = Signal<const std::vector<RewardedVideoState>&>;
    using OneText = Signal<const std::string&>;
    using TwoTexts = Signal<const std::string&, const std::string&>;
    using TextAndAmount = Signal<const std::string&, float>;
    using Prize = Signal<const std::string&, const std::string&, float>;

#define ANSWER(delegate, brings, message, signal, carries) \
    carries signal;                                        \
    void message(const std::string& payload) { Tell(#message, signal, payload); }
#define TWIN(message, signal, carries) \
    void message(const std::string& payload) { Twin(#message, signal, payload); }
#include "game/services/native/answers.h"

private:
    template <class Heard>
    static void Twin(const char* message, Heard& signal, const std::string& payload) {
        Tell(message, signal, std::same_as<Heard, TwoTexts> ? payload : message);  // only failures say something
    }
    static void Tell(const char* message, States& signal, const std::string& payload);
    static void Tell(const char* message, OneText& signal, const std::string& payload);
    static void Tell(const char* message, TwoTexts& signal, const std::string& payload);
    static void Tell(const char* message, TextAndAmount& signal, const std::string& payload);
    static void Tell(const char* message, Prize& signal, const std::string& payload);
};

// The same for the publisher's web API. Each answer is its JSON, also that of a failure: {"Code": 4003, "Data": "..."}.
class SdkServicesCallbacks : public Component {
public:
    static constexpr auto name = "SorrelMobileServices";
    static SdkServicesCallbacks& Instance();
    static bool IsInstance(const SdkServicesCallbacks& callbacks) { return &callbacks == &Instance(); }

#define REPLY(message, signal)         \
    Signal<const std::string&> signal; \
    SAME_REPLY(message, signal)
#define SAME_REPLY(message, signal) \
    void message(const std::string& payload) { Tell(#message, signal, payload); }
#include "game/services/native/answers.h"

private:
    static void Tell(const char* message, Signal<const std::string&>& signal, const std::string& payload);
};
