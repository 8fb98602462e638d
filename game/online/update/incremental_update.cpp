#include "engine/system/application.h"
#include "game/data/program/resource_version.h"
#include "game/data/tables/localization.h"
#include "game/framework/app_bootstrap.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/retry_counter.h"
#include "game/online/update/update_state.h"

#include <algorithm>
#include <filesystem>

namespace fs = std::filesystem;

using Version = ResourceVersion;

void UpdateState::SetStatus(int value) {
    if (std::exchange(status, value) != value) LogNote(fmt::format("new data: {}", value));
    if (finished) return;
    changed.Send();
    finished |= value >= 0;
}

namespace {
// All versions that are newer than ours, one after the other: first every package is downloaded, then every one unpacked,
// and all are laid over a copy of the set in force. It lives as long as somebody has to call it back.
class IncrementalUpdate : public std::enable_shared_from_this<IncrementalUpdate> {
public:
    explicit IncrementalUpdate(std::shared_ptr<UpdateState> state) : state(std::move(state)) {}
    void Start();

private:
    static constexpr float downloads = 0.97f, unpacking = 0.02f;  // of the whole

    void Choose(const std::vector<VersionInfo>& listed);
    void Download();
    void DownloadNext(const RetryCounter::Ptr& counter);
    void Unpack();
    void Finish(int code);
    void Merge();
    void TakeNewTexts();

    const std::shared_ptr<UpdateState> state;
    std::vector<VersionInfo> versions;
    std::vector<std::string> changedFiles;
};
}

void IncrementalUpdate::Start() {
    Service<Version>().isCancelled = false;
    state->progress = 0;
    state->downloadedBytes = state->totalBytes = 0;
    state->currentPart = state->partCount = 0;
    if (!Version::get_Current().HasVersion()) return Finish(Version::NoVersion);
    if (!Application::IsOnline()) return Finish(Version::NoNetwork);
    Version::RemoveLeftovers();
    state->SetStatus(UpdateState::Listing);
    Version::FetchVersionList([self = shared_from_this()](const auto& listed) { self->Choose(listed); });
}

void IncrementalUpdate::Choose(const std::vector<VersionInfo>& listed) {
    if (listed.empty()) return Finish(Service<Version>().isCancelled ? Version::Cancelled : Version::NothingListed);
    Version::get_Latest() = listed.back();
    const VersionInfo& current = Version::get_Current();
    std::ranges::copy_if(listed, std::back_inserter(versions), [&](const auto& each) { return each > current; });
    if (versions.empty()) return Finish(listed.back() == current ? Version::IsNewest : Version::IsOlder);
    state->SetStatus(UpdateState::Found);
    PerFrameCallbacker::StartTask(PerFrameCallbacker::get_Instance(), "paused_update", [self = shared_from_this()] {
        if (self->state->paused) return true;
        self->Download();
        return false;
    });
}

void IncrementalUpdate::Download() {
    state->partCount = static_cast<int>(versions.size());
    state->SetStatus(UpdateState::Progressing);
    RetryCounter::Run(state->partCount,
                      [self = shared_from_this()](const auto& counter) { self->DownloadNext(counter); });
}

void IncrementalUpdate::DownloadNext(const RetryCounter::Ptr& counter) {
    const int part = counter->get_Attempt();
    const auto follow = [self = shared_from_this(), part](const ProgressInfo& info) {
        UpdateState& state = *self->state;
        const float all = (info.progress + static_cast<float>(part)) / static_cast<float>(state.partCount);
        state.progress = std::max(state.progress, all * downloads);
        state.downloadedBytes = static_cast<std::int64_t>(info.downloadedBytes);
        state.totalBytes = static_cast<std::int64_t>(info.totalBytes);
        state.SetStatus(UpdateState::Progressing);
    };
    const auto next = [self = shared_from_this(), part, counter](int code) {
        if (code != Version::Updated) return self->Finish(code);
        self->state->currentPart = part + 1;
        self->state->downloadedBytes = counter->get_Exhausted() ? self->state->totalBytes : 0;
        if (counter->get_Exhausted()) self->Unpack();
        else counter->TryNext();
    };
    Version::DownloadPackage(versions[static_cast<std::size_t>(part)], next, follow);
}

void IncrementalUpdate::Unpack() {
    RetryCounter::Run(state->partCount, [self = shared_from_this()](const RetryCounter::Ptr& counter) {
        const int part = counter->get_Attempt();
        const auto next = [self, part, counter](int code) {
            if (code != Version::Updated) return self->Finish(code);
            if (counter->get_Exhausted()) return self->Finish(Version::Updated);
            UpdateState& state = *self->state;
            state.progress = downloads + unpacking * static_cast<float>(part + 1) / static_cast<float>(state.partCount);
            state.SetStatus(UpdateState::Progressing);
            counter->TryNext();
        };
        Version::UnpackPart(part, Version::PackageFile(self->versions[static_cast<std::size_t>(part)]), next);
    });
}

void IncrementalUpdate::Finish(int code) {
    if (code != Version::Updated) {
        Version::RemoveLeftovers();
        Version::ReportFailure(code);
        return state->SetStatus(code);
    }
    state->progress = downloads + unpacking;
    state->SetStatus(UpdateState::Progressing);
    PerFrameCallbacker::AddTimer(
        {}, [self = shared_from_this()] { self->Merge(); }, false, 0);
}

static void Copy(const std::string& from, const std::string& to, std::vector<std::string>* copied = nullptr) {
    if (!AppBootstrap::CopyDirectory(from, to, true, copied)) throw std::runtime_error(from + " can't be copied");
}

void IncrementalUpdate::Merge() {
    const std::string before = Version::get_Current().text;
    const bool isMerged = Guard(nullptr, "new data", [&] {
        // Older files than the built-in ones may still lie there.
        if (Version::get_Current().hasUpdate) Copy(Version::get_CacheDir(), Version::get_MergeDir());
        for (int part = 0; part < state->partCount; ++part)
            Copy(Version::GetPartDir(part), Version::get_MergeDir(), &changedFiles);
        Service<Version>().PutInForce(Version::get_MergeDir());
    });
    if (!isMerged) return Finish(Version::MergingFailed);
    Version::RemoveLeftovers();
    state->progress = 1;
    state->SetStatus(UpdateState::Progressing);
    TakeNewTexts();
    const auto end = [self = shared_from_this(), before] {
        Version::ReportSuccess("merged", before);
        self->state->SetStatus(Version::Updated);
    };
    PerFrameCallbacker::AddTimer({}, end, false, 0.5f);
}

// The game runs on: what can be read anew at once, is. All else waits for the next start.
void IncrementalUpdate::TakeNewTexts() {
    std::set<std::string> files;  // "texts/home.json", whatever part it came with
    for (const std::string& each : changedFiles) {
        const std::string inPart = fs::path(each).lexically_relative(Version::get_DownloadDir());
        files.insert(inPart.substr(inPart.find('/') + 1));
    }
    if (std::ranges::any_of(files, [](const std::string& each) { return each.starts_with("texts/"); }))
        Guard(nullptr, "new texts", [] { Service<Localization>().Reload(); });
    for (const std::string& each : files) Service<Version>().onNewFile.Send(each);
}

void ResourceVersion::StartUpdate(std::shared_ptr<UpdateState> state) {
    std::make_shared<IncrementalUpdate>(std::move(state))->Start();
}
