#pragma once

#include "engine/base/services.h"
#include "engine/base/signal.h"

#include <fmt/format.h>

// The one door for what we want to know about how the game is played. Channels listen to onEvent.
class Analytics {
public:
    template <class... Values>
    static void LogEvent(const std::string& name, const Values&... values) {  // "gear_merge", "1,4,12"
        std::string text;
        ((text += fmt::format("{}{}", text.empty() ? "" : ",", values)), ...);
        Service<Analytics>().onEvent.Send(name, text);
    }

    template <class... Values>
    static void LogOnce(const std::string& name, const Values&... values) {  // in the player's life
        if (!HasLoggedOnce(name)) LogEvent(name, values...);
        NoteOnce(name);
    }
    static bool HasLoggedOnce(const std::string& name);

    static float GetPlayMinutes();  // of all starts together
    static int GetSessionCount();
    static int GetSavedCount() { return 0; }  // no campaign counts yet

    Signal<const std::string&, const std::string&> onEvent;

private:
    static void NoteOnce(const std::string& name);
};
