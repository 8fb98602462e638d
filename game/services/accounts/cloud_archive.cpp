#include "game/data/player/counter_store.h"
#include "game/data/program/app.h"
#include "game/framework/app_bootstrap.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/player_time.h"
#include "game/online/reports/pending_record_queue.h"
#include "game/save/save_archive.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/services/accounts/user_session.h"
#include "game/services/analytics.h"

#include <charconv>

// The copy of the save: "3600|001255" is a game that was played for an hour, and the bytes 1 and 255 of its export.

static constexpr auto archiveKey = "save";

static std::string Pack(std::int64_t playTime, const std::string& bytes) {
    std::string archive = std::to_string(playTime) + '|';
    archive.reserve(archive.size() + 3 * bytes.size());
    for (const unsigned char each : bytes)
        for (const int digit : {each / 100, each / 10 % 10, each % 10}) archive += static_cast<char>('0' + digit);
    return archive;
}

// None when a group is no number of a byte. Older copies may have spaces for zeros at its start.
static std::optional<std::string> Unpack(std::string_view groups) {
    if (groups.size() % 3 != 0) return {};
    std::string bytes;
    bytes.reserve(groups.size() / 3);
    for (std::size_t at = 0; at < groups.size(); at += 3) {
        int number = 0;
        for (std::size_t i = 0; i < 3; ++i) {
            const char each = groups[at + i];
            if (each == ' ' && i < 2) continue;
            if (each < '0' || each > '9') return {};
            number = 10 * number + each - '0';
        }
        if (number > 255) return {};
        bytes += static_cast<char>(number);
    }
    return bytes;
}

// None when there is nothing to copy, or nothing whole; also while an import waits for the next start.
static std::optional<std::string> PackSave() {
    if (!SaveStore::IsSavingEnabled()) return {};
    std::set<std::string> without = PendingRecordQueue::Keys();
    // These count at this computer alone, too: a session, and for how long the machine has been on.
    without.insert({UserSession::tokenKey, PlayerTime::uptimeKey, PlayerTime::startKey});
    for (const std::string& day : CounterStore::OldKeys()) without.insert(day);
    const auto bytes = SaveArchive::ExportAll(without);
    if (!bytes || !AppBootstrap::CanPlay(*bytes)) return {};
    return Pack(static_cast<std::int64_t>(AppBootstrap::GetPlayTimeSeconds()), *bytes);
}

// Of the save in it.
static std::optional<std::string> BytesOf(const std::string& archive) {
    std::size_t start = 0;
    CloudSaveManager::ParseArchiveHeader(archive, start);
    return start > 0 ? Unpack(std::string_view(archive).substr(start)) : std::nullopt;
}

bool CloudSaveManager::IsWhole(const std::string& archive) {
    const auto bytes = BytesOf(archive);
    return archive == resetMarker || (bytes && AppBootstrap::VersionOf(*bytes));
}

std::int64_t CloudSaveManager::ParseArchiveHeader(const std::string& archive, std::size_t& start) {
    start = archive.find('|') + 1;  // 0 without one
    std::int64_t playTime = 0;
    if (start > 0) std::from_chars(archive.data(), archive.data() + start - 1, playTime);
    return playTime;
}

std::int64_t CloudSaveManager::GetCloudPlayTime() {
    std::size_t start = 0;
    return ParseArchiveHeader(Account().GetText(archiveKey), start);
}

bool CloudSaveManager::CanTakeCopy() {
    const auto bytes = BytesOf(Account().GetText(archiveKey));
    return bytes && AppBootstrap::CanPlay(*bytes);
}

// Transfers. A second one would take the first one's answer, so it waits.
void CloudSaveManager::Queue(Transfer transfer) {
    transfers.push_back(std::move(transfer));
    if (transfers.size() == 1) StartTransfer();
}

void CloudSaveManager::StartTransfer() {
    static constexpr float longest = 30;  // seconds; a disk may never answer
    const auto giveUp = [started = ++Manager().transfersStarted] {
        if (started != Manager().transfersStarted) return;
        for (Done* each : {&Manager().pendingLoad, &Manager().pendingSave})
            if (const Done pending = std::exchange(*each, {})) return pending(false);
    };
    PerFrameCallbacker::AddTimer({}, giveUp, false, longest);
    Transfer(Manager().transfers.front())();
}

void CloudSaveManager::EndTransfer(std::function<void()> answer) {
    Guard(nullptr, "copy of the save", answer);
    transfers.pop_front();
    if (!transfers.empty()) StartTransfer();
}

void CloudSaveManager::OnCloudLoadComplete(bool success) {
    if (!Manager().pendingLoad) return;
    const auto goOn = [=] {
        if (const auto pending = std::exchange(Manager().pendingLoad, {})) pending(success);
    };
    PerFrameCallbacker::AddTimer({}, goOn, false, 2);
}

void CloudSaveManager::OnCloudSaveComplete(bool success) {
    if (const auto pending = std::exchange(Manager().pendingSave, {})) pending(success);
}

static void Note(bool isAwaited, const std::string& reason) {
    LogNote("Copy of the save: " + reason);
    if (isAwaited) Analytics::LogEvent("cloud_save", reason);
}

// Uploads.
void CloudSaveManager::UploadSave(std::function<void(Upload)> done, bool signInFirst) {
    if (IsSignedIn()) {
        CloudSaveManager& manager = Manager();
        if (!done && std::exchange(manager.isUploadQueued, true)) return;  // the one that waits brings all
        manager.Queue([done] { StartUpload(done); });
    } else if (signInFirst) {
        SignIn(false, [done](bool success) {
            if (success)
                return PerFrameCallbacker::AddTimer(
                    {}, [done] { UploadSave(done, false); }, false, 5);
            Note(bool(done), "upload_sign_in_failed");
            if (done) done(Upload::NotSignedIn);
        });
    } else if (done) {
        done(Upload::NotSignedIn);
    }
}

void CloudSaveManager::StartUpload(std::function<void(Upload)> done) {
    if (!done) Manager().isUploadQueued = false;
    const auto end = [done](Upload result, const std::string& reason) {
        if (result == Upload::Failed) Note(bool(done), reason);
        else LogNote("Copy of the save: " + reason);
        Manager().EndTransfer([=] {
            if (done) done(result);
        });
    };
    const double playTime = AppBootstrap::GetPlayTimeSeconds();
    const auto archive = PackSave();
    if (!archive) return end(Upload::Failed, "nothing_to_upload");
    Manager().pendingLoad = [=](bool isLoaded) {
        if (!isLoaded) return end(Upload::Failed, "load_failed");
        if (playTime < static_cast<double>(GetCloudPlayTime())) return end(Upload::CloudIsAhead, "is ahead");
        Manager().pendingSave = [end](bool isSaved) {
            if (isSaved) end(Upload::Done, "uploaded");
            else end(Upload::Failed, "save_failed");
        };
        Account().SetText(archiveKey, *archive);
        Account().SaveCloud();
    };
    Account().LoadCloud();
}

// At a pause and at the end no time is left to ask first. The account never replaces a longer game.
void CloudSaveManager::UploadAtOnce() {
    if (!IsSignedIn()) return;
    const auto archive = PackSave();
    if (!archive) return;
    Account().SetText(archiveKey, *archive);
    Account().SaveCloud();
}

// Downloads.
void CloudSaveManager::DownloadSave(Done done, bool signInFirst, std::function<bool()> isWanted) {
    const auto fail = [done](const char* reason) {
        Note(bool(done), reason);
        if (done) done(false);
    };
    if (IsSignedIn()) {
        Manager().Queue([=] { StartDownload(done, isWanted); });
    } else if (signInFirst) {
        SignIn(false, [=](bool success) {
            if (success) DownloadSave(done, false, isWanted);
            else fail("download_sign_in_failed");
        });
    } else if (done) {
        done(false);
    }
}

void CloudSaveManager::StartDownload(Done done, const std::function<bool()>& isWanted) {
    Manager().pendingLoad = [=](bool isLoaded) {
        const bool takesIt = isLoaded && (!isWanted || isWanted());
        const std::string archive = takesIt ? Account().GetText(archiveKey) : "";
        const Applied applied = archive.empty() ? Applied{false, "no_cloud_copy"} : ApplyDownloadedSave(archive);
        if (!applied.success) Note(bool(done), applied.message);
        Manager().EndTransfer([=] {
            if (done) done(applied.success);
        });
    };
    Account().LoadCloud();
}

CloudSaveManager::Applied CloudSaveManager::ApplyDownloadedSave(const std::string& archive) {
    if (archive == resetMarker) {
        if (!Guard(nullptr, "reset of the save", &SaveStore::DeleteAll)) return {false, "reset_failed"};
        SaveStore::SetSavingEnabled(false);
        return {true, "reset"};
    }
    std::size_t start = 0;
    ParseArchiveHeader(archive, start);
    if (start == 0) return {false, "no_header"};
    const auto bytes = Unpack(std::string_view(archive).substr(start));
    return bytes ? ImportArchiveBytes(*bytes) : Applied{false, "decode_failed"};
}

CloudSaveManager::Applied CloudSaveManager::ImportArchiveBytes(const std::string& bytes) {
    if (bytes.empty()) return {false, "nothing_to_import"};
    if (!AppBootstrap::CanPlay(bytes)) return {false, "not_for_this_game"};
    std::set<std::string> own = PendingRecordQueue::Keys();
    own.insert(App::savedFlagKey);  // which tells that they are ours
    if (!SaveArchive::ImportAll(bytes, false, own)) return {false, "import_failed"};
    return {true};
}
