#include "engine/system/application.h"
#include "engine/system/files.h"
#include "game/data/program/app.h"
#include "game/data/program/resource_version.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/online/consent.h"
#include "game/online/handed_down.h"
#include "game/online/http_client.h"
#include "game/online/update/threading.h"

#include <algorithm>
#include <filesystem>
#include <sstream>

namespace fs = std::filesystem;

static constexpr auto versionList = "versions.txt";
static constexpr int listSeconds = 5;

static std::string ServerAddress() { return Consent::Address(&AppSettingsRow::updateUrl); }

static void Follow(int call, ProgressInfo& info) {
    if (info.totalBytes != 0) info.downloadedBytes = static_cast<std::uint64_t>(WebRequests::ReceivedBytes(call));
    else info.totalBytes = static_cast<std::uint64_t>(HttpClient::GetContentLength(call));
    info.progress = WebRequests::Progress(call);
}

// Null: the player didn't want to wait any longer, and says so by this flag. That ends the call within a frame.
using Answered = std::function<void(const WebRequestHandle* answer)>;

static void Await(std::atomic<bool> ResourceVersion::*isCancelled, const std::function<int(HttpClient::Callback)>& send,
                  const Answered& done, const ResourceVersion::Progress& progress) {
    const auto isOver = std::make_shared<bool>(false);
    const int call = send([=](const WebRequestHandle& answer) {
        if (!std::exchange(*isOver, true)) done(&answer);
    });
    const auto watch = [=, info = ProgressInfo()]() mutable {
        if (*isOver) return false;
        if (!(Service<ResourceVersion>().*isCancelled)) {
            Follow(call, info);
            if (progress) progress(info);
            return true;
        }
        *isOver = true;
        WebRequests::Abort(call);
        done(nullptr);
        return false;
    };
    PerFrameCallbacker::StartTask(PerFrameCallbacker::get_Instance(), fmt::format("await_{}", call), watch);
}

// The list has lines like "data1:1.7", for builds with data of version 1 only. Nothing else in it gets into a path.
static std::vector<VersionInfo> ReadList(const std::string& text) {
    const VersionInfo& ours = ResourceVersion::get_BuiltIn();
    const std::string start = fmt::format("data{}:", ours.major);
    std::vector<VersionInfo> versions;
    std::istringstream lines(text);
    for (std::string line; lines >> line;)
        if (line.starts_with(start) && ours.MayBecome(line.substr(start.size())))
            versions.emplace_back().Parse(line.substr(start.size()));
    std::ranges::sort(versions, {}, &VersionInfo::minor);
    versions.erase(std::ranges::unique(versions).begin(), versions.end());
    return versions;
}

void ResourceVersion::FetchVersionList(const std::function<void(const std::vector<VersionInfo>&)>& done) {
    const std::string address = ServerAddress();
    if (address.empty()) return done({});
    const auto send = [&](const HttpClient::Callback& answered) {
        return HttpClient(address).Get({}, versionList, {}, answered, listSeconds);
    };
    const auto read = [done](const WebRequestHandle* answer) {
        const bool isThere = answer && !answer->HasError();
        done(isThere ? ReadList(answer->body) : std::vector<VersionInfo>());
    };
    Await(&ResourceVersion::isCancelled, send, read, nullptr);
}

void ResourceVersion::FetchFirstVersion(const std::function<void(const VersionInfo&)>& done) {
    FetchVersionList([done](const std::vector<VersionInfo>& all) { done(all.empty() ? VersionInfo() : all.front()); });
}

void ResourceVersion::DownloadPackage(const VersionInfo& version, const std::function<void(int code)>& done,
                                      const Progress& progress) {
    const std::string file = PackageFile(version);
    const auto send = [&](const HttpClient::Callback& answered) {
        return HttpClient(ServerAddress()).Download({}, version.text + ".zip", file, answered);
    };
    const auto check = [=](const WebRequestHandle* answer) {
        if (!answer) return done(Cancelled);
        done(answer->HasError() || fs::file_size(file) == 0 ? DownloadFailed : Updated);
    };
    Await(&ResourceVersion::isCancelled, send, check, progress);
}

static void Unpack(const std::string& file, const std::string& folder, const std::function<void(int code)>& done) {
    const std::atomic<bool>& isCancelled = Service<ResourceVersion>().isCancelled;
    const auto tell = [&isCancelled, done](bool isWell) {
        using Version = ResourceVersion;
        done(isWell ? Version::Updated : isCancelled ? Version::Cancelled : Version::UnpackingFailed);
    };
    fs::remove_all(folder);
    Threading::RunInBackgroundFromFile(file, folder, tell, App::GetSdkSettings().updatePassword, isCancelled);
}

void ResourceVersion::UnpackPackage(const std::string& file, const std::function<void(int code)>& done) {
    Unpack(file, get_UnpackDir(), done);
}
void ResourceVersion::UnpackPart(int part, const std::string& file, const std::function<void(int code)>& done) {
    Unpack(file, GetPartDir(part), done);
}

// Packages that are only kept.
static std::string KeptFile(const std::string& version) { return ResourceVersion::get_PackageDir() + version + ".zip"; }

std::optional<std::string> ResourceVersion::GetPackageVersion() {
    SavedValue<std::string>& kept = Service<ResourceVersion>().packageName;
    if (kept.Value().empty()) return {};
    if (fs::exists(KeptFile(kept))) return kept;
    kept = "";
    return {};
}

void ResourceVersion::ClearPackages() {
    Service<ResourceVersion>().packageName = "";
    fs::remove_all(get_PackageDir());
    fs::create_directories(get_PackageDir());
}

void ResourceVersion::Download(const std::string& version, const std::string& address,
                               const std::function<void(int status)>& done, const Progress& progress) {
    if (GetPackageVersion() == version) return done(Kept);
    if (!get_BuiltIn().MayBecome(version)) return done(NotKept);
    if (!Application::IsOnline()) return done(NoAnswer);
    Service<ResourceVersion>().isPackageCancelled = false;
    const auto send = [&](const HttpClient::Callback& answered) {
        return HttpClient().Download({}, address, get_TempFile(), answered);
    };
    const auto keep = [=](const WebRequestHandle* answer) {
        if (!answer) return done(Stopped);
        if (answer->IsNetworkError()) return done(NoAnswer);
        const bool isKept = !answer->HasError() && fs::file_size(get_TempFile()) > 0 && Guard(nullptr, "package", [&] {
            ClearPackages();
            fs::rename(get_TempFile(), KeptFile(version));
            Service<ResourceVersion>().packageName = version;
        });
        done(isKept ? Kept : NotKept);
    };
    Await(&ResourceVersion::isPackageCancelled, send, keep, progress);
}

// What a game left that was killed meanwhile.
void ResourceVersion::RemoveLeftovers() {
    std::error_code none;
    for (const fs::path& each : fs::directory_iterator(get_DownloadDir(), none))
        if (each / "" != get_CacheDir()) fs::remove_all(each, none);
}

void ResourceVersion::ReportFailure(int code) {
    if (ServerAddress().empty()) return;  // nobody was asked
    const VersionInfo& now = get_Current();
    Service<HandedDown>().logEvent("data_update", fmt::format("failed-{}-{}-{:d}", code, now.text, now.hasUpdate));
}
void ResourceVersion::ReportSuccess(const std::string& how, const std::string& before) {
    Service<HandedDown>().logEvent("data_update", fmt::format("{}-{}-{}", how, before, get_Latest().text));
}

void ResourceVersion::Complete(const std::function<void(int code)>& done, int code) {
    const auto end = [=] {
        const std::string before = get_Current().text;
        const auto replace = [] { Service<ResourceVersion>().PutInForce(get_UnpackDir()); };
        const bool isWell = code != Updated || Guard(nullptr, "new data", replace);
        RemoveLeftovers();
        const int result = isWell ? code : UnpackingFailed;
        if (result == Updated) ReportSuccess("updated", before);
        else ReportFailure(result);
        done(result);
    };
    PerFrameCallbacker::AddTimer({}, end, false, 0);
}

void ResourceVersion::CheckForUpdate(const std::function<void(int code)>& done,
                                     const std::function<void(float share)>& progress) {
    if (!get_Current().HasVersion()) return done(NoVersion);
    if (!Application::IsOnline()) return Complete(done, NoNetwork);
    RemoveLeftovers();
    const auto unpack = [=](int code) {
        if (code != Updated) return Complete(done, code);
        UnpackPackage(PackageFile(get_Latest()), [=](int result) { Complete(done, result); });
    };
    FetchFirstVersion([=](const VersionInfo& first) {
        if (!first.HasVersion())
            return Complete(done, Service<ResourceVersion>().isCancelled ? Cancelled : NothingListed);
        get_Latest() = first;
        if (first <= get_Current()) return Complete(done, first == get_Current() ? IsNewest : IsOlder);
        DownloadPackage(first, unpack, [=](const ProgressInfo& info) { progress(info.progress); });
    });
}
