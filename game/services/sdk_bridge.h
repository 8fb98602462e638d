#pragma once

#include "engine/base/services.h"
#include "engine/base/value.h"

#include <cstdint>
#include <optional>

// Who answers to the game. It is settled when the game starts.
enum class SdkBackEnd {
    Default,  // nobody: ads come and go by themselves, all else stays silent
    Native,   // Brindlekit
    Android,  // objects of another platform, which only logs what it would be asked here
};

// The one door to the publisher's services: ads, events, notices, sign-in, sharing, pages, scores, saved games, and his web
// API. It asks; what becomes of it is told by the signals of SdkCallbacks and SdkServicesCallbacks in a later frame.
// native/entries.h lists all operations: SdkBridge::StartLevel("chapter_3").
class SdkBridge {
public:
    enum class BannerPosition { TopLeft, TopCenter, TopRight, Centered, BottomLeft, BottomCenter, BottomRight };

    // A text, none at all, or anything that goes as JSON.
    class Text {
    public:
        Text(const char* text) : text(text ? std::optional<std::string>(text) : std::nullopt) {}
        Text(std::string text) : text(std::move(text)) {}
        Text(const Value::Map& parameters);
        Text(const Value& value);
        operator const char*() const { return text ? text->c_str() : nullptr; }
        std::string OrEmpty() const { return text.value_or(""); }

    private:
        std::optional<std::string> text;
    };

#define ENTRY(result, facade, entry, parameters, arguments, ask) static result facade parameters;
#include "game/services/native/entries.h"

    // These do a little more than ask.
    static void InitSdk();  // with the settings; without them the game goes on alone
    static void InitSdkWithSettings(Text adUnitsJson, Text facebookAppId, Text appleAppId, Text umengAppKey,
                                    Text channel, Text pangleAppId);
    static std::string BuildAdUnitsJson();
    static void LoadAndShowBannerAd(BannerPosition position) { LoadAndShowBannerAdWithAdPostion(position, 50); }
    static void LoadAndShowBannerAdWithAdPostion(BannerPosition position, int height);
    static void CustomEventFixedName(const Value::Map& parameters);
    static void ShowSystomGameCenter();  // all boards
    static void DownLoadHighScoreWithTime(Text leaderboardId, int timeScope);

    static std::string GetChannel();
    static std::string GetAttributionKey();
    static std::string GetServicesBaseUrl() { return ""; }  // the library has its own

    static void EnsureReceivers();
    static void Log(const std::string& line);

    SdkBackEnd backEnd = SdkBackEnd::Default;
    bool debugLogEnabled = false;
};
