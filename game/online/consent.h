#pragma once

#include "engine/base/signal.h"
#include "game/data/program/app.h"

// Whether the player has agreed that the game talks to servers. Until then all their addresses count as empty; where there
// are none, nobody asks him.
class Consent {
public:
    static bool IsGiven() { return Service<Consent>().given; }
    static void Give() {
        Consent& consent = Service<Consent>();
        if (consent.given) return;
        consent.given = true;
        consent.onAgreed.Send();
    }

    // Of a service, as the settings have it: Consent::Address(&AppSettingsRow::updateUrl). Empty: that service isn't there.
    static std::string Address(std::string AppSettingsRow::*which) {
        return IsGiven() ? App::GetSdkSettings().*which : std::string();
    }

    static bool HasAddresses() {  // does anybody want to hear from the game?
        using Row = AppSettingsRow;
        for (const auto each : {&Row::timeUrl, &Row::fallbackTimeUrl, &Row::serverUrl, &Row::gameServerUrl,
                                &Row::updateUrl, &Row::reportUrl, &Row::trackerUrl, &Row::identityUrl})
            if (!(App::GetSdkSettings().*each).empty()) return true;
        return false;
    }

    Signal<> onAgreed;

private:
    SavedValue<bool> given{"agreed"};
};
