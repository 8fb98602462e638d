#pragma once

#include "engine/base/services.h"

// Why the latest changes are not on the disk. They would be lost if the game ended now.
class SaveTrouble {
public:
    enum Kind { None, DiskIsFull, DiskFails, FolderIsGone };
    static Kind Get() { return OnDemand<SaveTrouble>().kind; }

private:
    friend class SaveStore;
    Kind kind = None;
};
