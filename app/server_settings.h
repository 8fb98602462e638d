#pragma once

#include <string>

// A server on this machine may stand in for all others: tools/server. Then the addresses and keys of
// tools/local_server/client.json lie over the game's own settings, for this start only.
struct ServerSettings {
    static inline std::string address;  // main knows it, before the first game; empty: there is none

    static void Use();                 // after Assets. Throws when the address is that of another machine
    static std::string LibraryFile();  // the settings of Brindlekit
};
