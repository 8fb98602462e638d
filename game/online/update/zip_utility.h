#pragma once

#include <cstdint>
#include <filesystem>
#include <istream>
#include <span>
#include <string>
#include <vector>

struct ZipEntry {
    std::string name = {};  // "a/b.txt"; that of a folder ends with /
    std::uint64_t size = 0;
    bool IsFolder() const { return name.ends_with('/'); }
};

// Whoever wants to follow an archive being unpacked. Says so from the thread that does the work.
class UnzipCallback {
public:
    virtual ~UnzipCallback() = default;
    virtual bool OnPreUnzip(const ZipEntry&) { return true; }  // false: leave it out
    virtual bool GoesOn() { return true; }        // asked all the time; false: the whole work fails at once
    virtual void OnPostUnzip(const ZipEntry&) {}  // a file is there
    virtual void OnFinished(bool /*result*/) {}   // once, at the end
};

// The same for one that is packed. A folder that is left out takes along what it holds.
class ZipCallback {
public:
    virtual ~ZipCallback() = default;
    virtual bool OnPreZip(const ZipEntry&) { return true; }
    virtual void OnPostZip(const ZipEntry&) {}
    virtual void OnFinished(bool /*result*/) {}
};

// ZIP archives, on any thread. A name that leads out of the folder makes the whole archive a failure, and links are neither
// made nor followed. What was unpacked before a failure stays. An empty password: there is none. With one, a file that
// isn't encrypted is a failure, too.
class ZipUtility {
public:
    static constexpr std::int64_t largest = 64 << 20;  // bytes that an archive may fill; the game's own have kilobytes

    static bool UnzipFile(const std::filesystem::path& archive, const std::string& folder, const std::string& password,
                          UnzipCallback* callback = nullptr);
    // These two throw when the bytes are no archive; nobody hears of an end then.
    static bool UnzipFile(std::span<const char> bytes, const std::string& folder, const std::string& password,
                          UnzipCallback* callback = nullptr);
    static bool UnzipFile(std::istream* stream, const std::string& folder, const std::string& password,
                          UnzipCallback* callback = nullptr);

    // Files, and folders with all that is in them. After a failure the archive has what came before it.
    static bool Zip(const std::vector<std::string>& paths, const std::string& archive, const std::string& password,
                    ZipCallback* callback = nullptr);
};
