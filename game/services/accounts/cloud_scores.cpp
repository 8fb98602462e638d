#include "game/services/accounts/cloud_save_manager.h"
#include "game/services/accounts/in_game.h"

// Achievements and best scores. Each waits in the save until the account has taken it: its disk may sleep for longer than
// the game runs.

using Brindlekit::PlayerAccount;

static void SignInAndThen(CloudSaveManager::Done done) { CloudSaveManager::SignIn(false, std::move(done)); }

// Achievements.
void CloudSaveManager::LoadAchievementTable() {
    DataTable<AwardRow>::Load("awards", true);
    auto& index = Manager().achievementIndex;
    index.clear();
    for (const auto& [key, row] : DataTable<AwardRow>::get_RowsByKey()) index[row.event].push_back(&row);
}

static bool IsReached(const AwardRow& row, float value) {
    switch (row.comparison) {
        case 1: return value <= row.threshold;
        case 2: return value > row.threshold;
        case 3: return value < row.threshold;
        case 4: return value == row.threshold;
        default: return value >= row.threshold;
    }
}

void CloudSaveManager::CheckAchievements(Counter event, float value) {
    const auto& index = Manager().achievementIndex;
    const auto found = index.find(event);
    if (found == index.end()) return;
    for (const AwardRow* row : found->second)
        if (IsReached(*row, value)) CompleteAchievement(row->key);
}

void CloudSaveManager::ReportAchievementProgress(const std::string& key, float progress) {
    const AwardRow* row = DataTable<AwardRow>::Get(key);
    if (!row || (IsSignedIn() && Account().IsUnlocked(row->platformId))) return;
    KeepProgressLocally(key, progress);
    if (!IsSignedIn()) return;
    Account().Unlock(row->platformId, InGame([=](bool success) {
                         auto& kept = Manager().localProgress;
                         if (success && kept.Value().Remove(key)) kept.Save();
                     }));
}

void CloudSaveManager::KeepProgressLocally(const std::string& key, float progress) {
    auto& kept = Manager().localProgress;
    float& best = kept.Value()[key];
    if (best >= progress) return;
    LogNote(fmt::format("Achievement {}: {} is kept.", key, progress));
    best = progress;
    kept.Save();
}

void CloudSaveManager::ShowAchievements() {
    if (IsSignedIn()) return Account().ShowAchievements();
    SignInAndThen([](bool success) {
        if (success) ShowAchievements();
    });
}

// Scores.
void CloudSaveManager::LoadLeaderboardTable() { DataTable<LeaderboardRow>::Load("leaderboards", true); }

static bool IsBetter(const LeaderboardRow& row, std::int64_t score, std::int64_t than) {
    return row.lowerIsBetter ? score < than : score > than;
}

void CloudSaveManager::SubmitScore(const std::string& key, std::int64_t score, Done done) {
    const LeaderboardRow* row = DataTable<LeaderboardRow>::Get(key);
    if (!row) return;
    KeepScoreLocally(key, score);
    const auto answer = [=](bool success) {
        auto& kept = Manager().localScores;
        const std::int64_t* waiting = kept.Value().Find(key);
        if (success && waiting && !IsBetter(*row, *waiting, score)) kept.Value().Remove(key), kept.Save();
        if (done) done(success);
    };
    if (IsSignedIn()) Account().SubmitScore(row->platformId, score, InGame(answer));
    else answer(false);
}

void CloudSaveManager::KeepScoreLocally(const std::string& key, std::int64_t score) {
    auto& kept = Manager().localScores;
    const std::int64_t* best = kept.Value().Find(key);
    if (best && !IsBetter(*DataTable<LeaderboardRow>::Get(key), score, *best)) return;
    LogNote(fmt::format("Score {}: {} is kept.", key, score));
    kept.Value()[key] = score;
    kept.Save();
}

void CloudSaveManager::FlushLocalRecords() {
    for (const auto& [key, progress] : OrderedMap(Manager().localProgress.Value()))
        ReportAchievementProgress(key, progress);
    for (const auto& [key, score] : OrderedMap(Manager().localScores.Value())) SubmitScore(key, score, {});
}

// Boards.
void CloudSaveManager::ShowLeaderboards(Done done) {
    if (!IsSignedIn())
        return SignInAndThen([=](bool success) {
            if (success) ShowLeaderboards({});
            if (done) done(success);
        });
    Account().ShowLeaderboard("");
    if (done) done(true);
}

void CloudSaveManager::ShowLeaderboard(const std::string& key, Done done) {
    const LeaderboardRow* row = DataTable<LeaderboardRow>::Get(key);
    if (row && !IsSignedIn())
        return SignInAndThen([=](bool success) {
            if (success) ShowLeaderboard(key, {});
            if (done) done(success);
        });
    if (row) Account().ShowLeaderboard(row->platformId);
    if (done) done(row != nullptr);
}

// The users are those of the scores, in the same order, or none.
CloudSaveManager::Entries CloudSaveManager::EntriesOf(const std::vector<PlayerAccount::Score>& scores,
                                                      const std::vector<PlayerAccount::User>& users) {
    Entries entries;
    for (const PlayerAccount::Score& each : scores) {
        LeaderboardEntry entry = {.userId = each.userId, .score = each.value};
        if (!users.empty()) entry.userId = users[entries.size()].id, entry.userName = users[entries.size()].name;
        entry.isLocalPlayer = entry.userId == GetPlayerId();
        if (entry.isLocalPlayer) Manager().ownScore = entry.score;
        entries.push_back(std::move(entry));
    }
    return entries;
}

void CloudSaveManager::LoadLeaderboard(const std::string& key, std::function<void(bool, const Entries&)> done,
                                       bool withProfiles) {
    const LeaderboardRow* row = DataTable<LeaderboardRow>::Get(key);
    if (!row) return done(false, {});
    if (!IsSignedIn()) {
        const auto signedIn = [=](bool success) {
            if (success) LoadLeaderboard(key, done, false);
            else done(false, {});
        };
        return SignIn(false, signedIn, Place::Remembered);
    }
    const auto loaded = [=](bool, const std::vector<PlayerAccount::Score>& scores) {
        std::vector<std::string> ids;
        for (const PlayerAccount::Score& each : scores) ids.push_back(each.userId);
        if (ids.empty()) done(false, {});
        else if (!withProfiles) done(true, EntriesOf(scores, {}));
        else
            Account().LoadUsers(ids, [=](const std::vector<PlayerAccount::User>& users) {
                if (users.size() < scores.size()) done(false, {});
                else done(true, EntriesOf(scores, users));
            });
    };
    Account().LoadScores(row->platformId, InGame(loaded));
}
