#pragma once

#include "engine/base/signal.h"
#include "game/online/online_reply.h"
#include "game/save/keyed_value.h"
#include "game/save/saved_value.h"

#include <functional>
#include <optional>

// What the server opens, hides and prices: texts by name, see names.h beside this. Without its address all are as if nobody
// had ever switched them, and nobody waits.
class ConfigSwitches {
public:
    using Table = OrderedMap<std::string, std::string>;

    void SetUp();  // fetches them, as soon as the player has agreed

    // One of them or, without a name, all. None: it failed.
    static void Fetch(const std::string& name = "", std::function<void(const std::optional<Table>&)> done = {},
                      int timeoutSeconds = 10);
    // Calls once: now, or when the answer that is on its way has come.
    static void EnsureFetched(std::function<void()> onDone, bool fetchIfMissing);

    // A switch as it stands; 0, false or empty when there is none. What is not kept is known as long as the game runs.
    template <class T>
    static T GetLive(const std::string& name) {
        return Shortcuts::Parse<T>(Shortcuts::GetOrDefault(Service<ConfigSwitches>().liveTable, name));
    }
    template <class T>
    static T Get(const std::string& name) {
        return Shortcuts::Parse<T>(Shortcuts::GetOrDefault(GetSaved(), name));
    }
    static const Table& GetLive() { return Service<ConfigSwitches>().liveTable; }
    static const Table& GetSaved() { return Service<ConfigSwitches>().savedTable; }

    static bool IsVersionSwitchOn();       // this version is the one that celebrates
    static bool IsVersionAtLeastSwitch();  // the season has reached this version
    static bool IsVersionAtMostSwitch();   // this version still gets notices
    static bool IsCountryListed();
    static std::string GetSavedText();  // Switches::playerGroup
    static int GetSavedNumber();        // Switches::playerNumber

    // Lets the server compare two texts (<==> in conditions). What it says is kept; none: it says nothing now.
    static void AskRemote(const std::string& right, const std::string& left,
                          std::function<void(std::optional<bool>)> done, int timeoutSeconds);
    static bool HasRemoteAnswer(const std::string& right, const std::string& left);  // of yes
    static std::optional<bool> GetRemoteAnswer(const std::string& right, const std::string& left);

    static void Request(const std::string& path, HttpClient::Fields parameters,
                        std::function<void(const OnlineReply&)> done, int timeoutSeconds);

    Signal<> fullFetchSucceeded, fullFetchFailed;  // each once; the second only before the first

private:
    std::optional<Table> Take(const OnlineReply& reply);
    void EndFetch(bool success);

    Table liveTable;
    SavedValue<Table> savedTable{"switches"};
    SavedDictionary<std::string, int> remoteAnswers{"remote_answers"};  // 1: yes
    bool fetching = false, fetched = false, hasFailed = false;
    std::vector<std::function<void()>> waiting;
};
