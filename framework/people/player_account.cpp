#include "framework/player_account.h"
#include "framework/core/kit.h"
#include "framework/game_center_manager.h"
#include "framework/platform/players.h"
#include "framework/tools_manager.h"

#include <algorithm>

namespace Brindlekit {

static void Answer(const auto& call, const auto&... values) {
    if (call) Border("answer", [&] { call(values...); });
}

// What a Players::Done needs, for those who only want to know whether it worked.
static auto Tell(PlayerAccount::Done done) {
    return [done](const std::optional<Error>& error, const auto&) {
        if (error) Log("Account: " + error->description);
        Answer(done, !error);
    };
}

PlayerAccount& PlayerAccount::Instance() { return Shared<PlayerAccount>(); }

void PlayerAccount::Initialise(bool withCloud, bool signIn, bool loadCloud) {
    hasCloud = withCloud;
    Shared<Players>().onReturn = [this] { Answer(onReturned); };
    TheKit().timers.After(0, [=, this] {
        Answer(onInitialised);
        if (signIn) SignIn(loadCloud, false, {});
    });
}

// Signing in.
void PlayerAccount::SignIn(bool loadCloud, bool hasPressed, Done done) {
    Shared<Players>().Authenticate(hasPressed, [=, this](const std::optional<Error>& error, auto) {
        if (!error && loadCloud) LoadCloud();
        Tell(done)(error, nullptr);
    });
}

void PlayerAccount::SignOut() { Shared<Players>().SignOut(); }
bool PlayerAccount::IsSignedIn() const { return Shared<Players>().player.has_value(); }
std::string PlayerAccount::PlayerId() const { return IsSignedIn() ? Shared<Players>().player->id : ""; }
std::string PlayerAccount::PlayerName() const { return IsSignedIn() ? Shared<Players>().player->name : ""; }
std::string PlayerAccount::Place() const { return Shared<Players>().LastPlace().value_or(""); }

// Texts.
std::string PlayerAccount::GetText(const std::string& key) const {
    const auto found = texts.find(key);
    return found == texts.end() ? "" : found->second;
}

void PlayerAccount::SetText(const std::string& key, const std::string& text) { unsaved[key] = text; }

void PlayerAccount::LoadCloud() {
    if (!hasCloud || !IsSignedIn()) return Answer(onCloudLoaded, false);
    Shared<Players>().Texts(isWhole, [this](const std::optional<Error>& error, const auto& all) {
        if (!error) texts = all;
        Answer(onCloudLoaded, !error);
    });
}

void PlayerAccount::SaveCloud() {
    if (!hasCloud || !IsSignedIn()) return Answer(onCloudSaved, false);
    Shared<Players>().WriteTexts(std::exchange(unsaved, {}), isWhole,
                                 [this](const std::optional<Error>& error, auto) { Answer(onCloudSaved, !error); });
}

// Achievements and scores.
void PlayerAccount::Unlock(const std::string& achievement, Done done) {
    Shared<Players>().Achieve(achievement, Tell(done));
}

bool PlayerAccount::IsUnlocked(const std::string& achievement) const {
    return Shared<Players>().achieved.contains(achievement);
}

void PlayerAccount::ShowAchievements() {
    Shared<Players>().Achievements([](const std::optional<Error>& error, const std::set<std::string>& all) {
        if (!error) Unitls::getRootViewController()->ShowAchievements({all.begin(), all.end()}, [] {});
    });
}

void PlayerAccount::SubmitScore(const std::string& leaderboard, std::int64_t score, Done done) {
    Shared<Players>().Submit(leaderboard, score, Tell(done));
}

void PlayerAccount::ShowLeaderboard(const std::string& leaderboard) {
    GameCenterManager::shareM().ShowSystomGameCenterWithLeaderboardId(leaderboard, 2);
}

void PlayerAccount::LoadScores(const std::string& leaderboard,
                               std::function<void(bool, const std::vector<Score>&)> done) {
    Shared<Players>().Boards([=, this](const std::optional<Error>& error, const std::vector<Board>& boards) {
        std::vector<Score> scores;  // one folder is one player
        for (const Board& each : boards)
            if (each.leaderboardId == leaderboard && each.ever) scores.push_back({PlayerId(), *each.ever});
        Answer(done, !error, scores);
    });
}

void PlayerAccount::LoadUsers(const std::vector<std::string>& ids, std::function<void(const std::vector<User>&)> done) {
    std::vector<User> users;
    if (std::ranges::find(ids, PlayerId()) != ids.end()) users.push_back({PlayerId(), PlayerName()});
    Answer(done, users);
}

}
