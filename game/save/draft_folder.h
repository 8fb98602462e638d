#pragma once

#include "engine/system/files.h"
#include "game/save/packed_files.h"

#include <filesystem>

// A whole save that is written beside its place, until it is complete and moves there. What is left of it goes in the end.
struct DraftFolder {
    const std::string path;

    explicit DraftFolder(std::string path) : path(std::move(path)) {
        Remove();
        std::filesystem::create_directories(this->path);
    }
    DraftFolder(const DraftFolder&) = delete;
    ~DraftFolder() { Remove(); }

    void Fill(const ArchivedFiles& files) const {
        for (const auto& [name, content] : files) WriteFile(path + '/' + name, content, DiskWrite::Later);
        SyncDisk(path);
    }
    void Remove() const {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
};
