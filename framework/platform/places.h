#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

// Where a player's folder can live, so that his other computers find it, too: in his home folder, in a folder directly in
// it, which some program may keep alike on several computers, or on a disk that he carries along.
struct Places {
    std::string home;                          // empty: he has none
    std::string mounts = "/proc/self/mounts";  // the system's list of disks

    Places();
    std::vector<Place> Find(const std::string& name) const;  // those that exist come first. Runs beside the game
};

}
