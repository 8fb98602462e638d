#include "game/data/program/settings_values.h"
#include "game/online/server/game_server_client.h"
#include "game/online/server/request_manager.h"

#include <fmt/format.h>
#include <imgui/imgui.h>

#include <map>

namespace {
struct LastAnswers {
    std::map<std::string, std::string> byCall;
};

struct Call {
    const char* name;
    void (*ask)(const std::string& name);
};
}

static void Keep(const std::string& name, const std::string& answer) { OnDemand<LastAnswers>().byCall[name] = answer; }

// What becomes of the answers to each call, by their types.
static auto Hear(const std::string& name) {
    return [name](int code, const std::string& text) { Keep(name, fmt::format("{} {}", code, text)); };
}
static auto Success(const std::string& name) {
    return [name](const std::string& text) { Keep(name, "success " + text); };
}
static auto Failure(const std::string& name) {
    return [name](ReplyKind kind, const std::string& = "") { Keep(name, fmt::format("failure {}", int(kind))); };
}
static auto Yes(const std::string& name) {
    return [name](bool done) { Keep(name, done ? "success" : "failure"); };
}

static constexpr auto board = "test_board", archive = "test archive", language = "English", version = "1.0";

static constexpr Call ofPublisher[] = {
    {"Config", [](const auto& name) { RequestManager::ConfigSync(Hear(name)); }},
    {"Goods", [](const auto& name) { RequestManager::GetGoodsList(1, Hear(name)); }},
    {"Activities", [](const auto& name) { RequestManager::GetActivities("1", language, Hear(name)); }},
    {"Announcements", [](const auto& name) { RequestManager::GetAnnouncements("1", version, language, Hear(name)); }},
    {"Feedback",
     [](const auto& name) { RequestManager::SubmitFeedback("test", "", "", version, "desktop", "", Hear(name)); }},
    {"Log in",
     [](const auto& name) { RequestManager::Login(SettingsValues::GetPlayerId(), 0, "Developer", "", Hear(name)); }},
    {"Heartbeat", [](const auto& name) { RequestManager::Heartbeat(Hear(name)); }},
    {"Archive",
     [](const auto& name) {
         RequestManager::SyncArchive(archive, RequestManager::GetArchiveVersion() + 1, Hear(name));
     }},
    {"Score", [](const auto& name) { RequestManager::UploadScore(board, 100, "", Yes(name)); }},
    {"Rank", [](const auto& name) { RequestManager::GetUserRank(board, Hear(name)); }},
};

static constexpr Call ofPlayer[] = {
    {"Player's activities",
     [](const auto& name) {
         GameServerClient::RequestActivities([name](const JsonField& all) {
             int count = 0;
             all.ForEachMember([&](const auto&, const auto&) { return ++count; });
             Keep(name, all.get_IsNull() ? "none" : fmt::format("{} of them", count));
         });
     }},
    {"Player's log in",
     [](const auto& name) {
         const LoginRequest request{SettingsValues::GetPlayerId(), 0, "Developer", ""};
         GameServerClient::Login(request, Success(name), [name](const std::string& text) { Keep(name, text); });
     }},
    {"Player's heartbeat", [](const auto& name) { GameServerClient::Heartbeat(Success(name), Failure(name)); }},
    {"Player's archive",
     [](const auto& name) { GameServerClient::SyncArchive(archive, 1, Success(name), Failure(name)); }},
    {"Player's archive as a file",
     [](const auto& name) { GameServerClient::UploadArchiveStream(archive, 1, Success(name), Failure(name)); }},
    {"Player's goods",
     [](const auto& name) {
         const auto count = [name](const auto& goods) { Keep(name, fmt::format("{} of them", goods.size())); };
         GameServerClient::GetGoodsList(count, Failure(name));
     }},
    {"Player's score", [](const auto& name) { GameServerClient::UploadScore(board, 100, "", Yes(name)); }},
    {"Player's rank",
     [](const auto& name) {
         GameServerClient::GetUserRank(board, [name](const std::optional<RankRecord>& record) {
             Keep(name, record ? fmt::format("rank {} with {}", record->rank, record->score) : "none");
         });
     }},
};

static void DrawCall(const Call& call) {
    if (ImGui::Button(call.name)) {
        Keep(call.name, "...");
        call.ask(call.name);
    }
    const std::string& answer = OnDemand<LastAnswers>().byCall[call.name];
    if (answer.empty()) return;
    ImGui::SameLine();
    ImGui::TextWrapped("%s", answer.substr(0, 120).c_str());  // the whole of it under the mouse
    if (ImGui::IsItemHovered()) ImGui::SetTooltip("%s", answer.c_str());
}

void DrawServerSection() {
    for (const Call& each : ofPublisher) DrawCall(each);
    ImGui::Separator();
    for (const Call& each : ofPlayer) DrawCall(each);
}
