#pragma once

#include "engine/system/files.h"

#include <system_error>

// WriteFile for a folder that must be there: where a disk was pulled out, nothing is left in the place where it was mounted.
void WriteInFolder(const std::string& path, std::string_view content, DiskWrite when = DiskWrite::Now);

// Was it not written because the disk is full or read-only? That may pass, so nobody need give up for it.
bool TakesNothing(const std::error_code& error);
