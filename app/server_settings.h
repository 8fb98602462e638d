#pragma once

#include <string>

// The addresses and keys of all servers that the game talks to. Real ones stand in servers.json, which has the form of
// tools/local_server/client.json and stays on this machine. They lie over the game's own settings, which have none.
struct ServerSettings {
    static inline std::string all;  // as JSON. main reads it before the first game; empty: the game talks to nobody

    static std::string ReadReal();  // empty without such a file; throws when it is damaged
    // One server on this machine in the place of all others: tools/server. Throws when it is on another one.
    static std::string StandIn(std::string address);

    static void Use();                 // after Assets
    static std::string LibraryFile();  // the settings of Brindlekit
};
