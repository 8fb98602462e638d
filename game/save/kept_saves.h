#pragma once

#include "game/save/packed_files.h"

// Among those that are kept beside this folder. Throws when it can't.
void KeepSave(const std::string& folder, const ArchivedFiles& files);
