#pragma once

#include "engine/base/services.h"
#include "engine/system/application.h"
#include "game/data/tables/data_table.h"
#include "game/data/tables/json_field.h"
#include "game/save/saved_value.h"

// One row for each program that is built from this code. Addresses may be empty: then that service is not asked. The
// section "game" of servers.json lies over the row: see app/server_settings.h.
struct AppSettingsRow : ConfigRow {
    std::string name, version, service;
    std::string identifier;                            // never empty
    std::string timeUrl, fallbackTimeUrl;              // each answers "1700000000.1234", seconds since 1970
    std::string serverUrl;                             // ad configuration, switches, notices of new versions
    std::string gameServerUrl;                         // notices, archives and rankings; its calls are signed
    std::string updateUrl, updatePassword;             // newer tables and texts, and what opens their archives
    std::string reportUrl, trackerUrl;                 // what is counted, and where the game was found
    std::string identityUrl;                           // who plays on this computer
    std::string websiteUrl, communityUrl, supportUrl;  // links of the settings page
    std::string analyticsId, trackerKey, applicationKey;
};

// What the game knows of the machine, of this installation and of itself.
class App {
public:
    void SetUp();

    static const AppSettingsRow& GetSdkSettings() { return Service<App>().settings; }
    static std::string GetSettingsName();  // names the game to servers
    static const std::string& GetAppVersion() { return GetSdkSettings().version; }
    static const std::string& GetServiceSettingText() { return GetSdkSettings().service; }

    static std::string GetCountryCode();  // two capital letters, always
    static bool IsInRegion();             // where the services change places
    static float GetOsVersionNumber();
    static int GetDeviceModelNumber();  // 0 when the model has none

    static std::string GetStoredDeviceId() { return Service<App>().deviceId; }
    static std::string GetUserId();

    static constexpr bool hasHaptics = false;  // nothing here can shake
    static bool IsHapticsOn() { return Service<App>().hapticsOn; }
    static void SetHapticsOn(bool on) { Service<App>().hapticsOn = on; }
    static void Haptic(int kind);

    static bool IsReviewAsked() { return Service<App>().reviewAsked; }
    static void RequestReview();

    // Keeps a picture among the player's own, and shows it there.
    static void ShareScreenshot();  // of this frame, as soon as it is complete
    static void ShareImage(const std::string& file) { Application::KeepPicture(file); }

    // A mark that a save loses when it is brought back: what waits in it for a server was sent long ago.
    static constexpr auto savedFlagKey = "saved_flag";
    static bool GetSavedFlag() { return Service<App>().savedFlag; }
    static void SetSavedFlag() { Service<App>().savedFlag = true; }
    static void FlushSaveIndex();  // takes the mark away, even while nothing else is saved

    // Questions that only other machines answer in another way.
    static bool AlwaysTrue() { return true; }
    static bool AlwaysFalse() { return false; }
    static bool IsThisPlatform(const std::string&, const std::string&) { return true; }
    static void AnswerYes(const std::function<void(bool)>& callback) {
        if (callback) callback(true);
    }
    static std::string GetEmptyText() { return {}; }
    static std::string GetPlatformConfigText() { return {}; }
    static JsonField GetPlatformConfig() { return {}; }
    static void NoOp() {}
    static void CallEmptyNativeEntry(const std::string&, const std::string&) {}

    Signal<int> onHaptic;        // whoever has something that shakes
    Signal<> onReviewRequested;  // whoever can show the prompt or count it

private:
    AppSettingsRow settings;
    SavedValue<bool> hapticsOn{"haptics_on", true};
    SavedValue<bool> reviewAsked{"review_asked"};
    SavedValue<std::string> userId{"user_id"};
    SavedValue<std::string> deviceId{"device_id"};
    SavedValue<bool> savedFlag{savedFlagKey};
};
