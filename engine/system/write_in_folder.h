#pragma once

#include "engine/system/files.h"

// WriteFile for a folder that must be there: where a disk was pulled out, nothing is left in the place where it was mounted.
void WriteInFolder(const std::string& path, std::string_view content, DiskWrite when = DiskWrite::Now);
