#include "game/data/program/app.h"
#include "game/online/reports/install_tracker.h"
#include "game/online/reports/net_check.h"
#include "game/online/reports/online_client.h"
#include "game/online/reports/pending_record_queue.h"
#include "game/screens/developer/online_page.h"

#include <fmt/format.h>
#include <imgui/imgui.h>
#include <imgui/imgui_stdlib.h>

namespace {
struct ReportsSection {
    std::string key = "lumbrook-1", value, answer;

    void Draw();
    void DrawQueue();
    void DrawQuestions();
    void DrawTracker();
};
}

void ReportsSection::DrawQueue() {
    OnlineClient& client = Service<OnlineClient>();
    ImGui::Text("%d reports wait in the save, and more in %d files.", PendingRecordQueue::Count(),
                PendingRecordQueue::FileCount());
    ImGui::Text("The next go out in %.0f s.", OnlineClient::SecondsUntilUpload());
    if (ImGui::Button("Register")) client.Register();
    ImGui::SameLine();
    if (ImGui::Button("Upload")) client.Upload();
    ImGui::SameLine();
    if (ImGui::Button("Report something")) OnlineClient::ReportEvent("from_developers", {"one", "two"});
    for (const auto& [call, reply] : client.lastReplies)
        ImGui::TextWrapped("%s: %d %s", call.c_str(), reply.code, reply.message.c_str());
}

void ReportsSection::DrawQuestions() {
    if (ImGui::Button("Value"))
        OnlineClient::FetchUserValue([this](const auto& heard) { value = heard.value_or("no answer"); });
    ImGui::SameLine();
    ImGui::TextUnformatted(value.c_str());
    if (ImGui::Button("Query"))
        OnlineClient::SendQuery(
            key, [this](const QueryResult& heard) { answer = MemberName(heard.code) + ' ' + heard.text; });
    ImGui::SameLine();
    ImGui::InputText("Key", &key);
    ImGui::TextWrapped("%s", answer.c_str());
}

void ReportsSection::DrawTracker() {
    if (InstallTracker::IsRegistered()) return ImGui::TextUnformatted("The tracking server knows this installation.");
    if (ImGui::Button("Register there")) {
        const std::string device = App::GetStoredDeviceId();
        InstallTracker::Register({.deviceId = device});
        OnlineClient::ReportTexts("tracker", device);
    }
    const TrackerReply& reply = Service<InstallTracker>().lastReply;
    if (reply.code != 0 || !reply.message.empty()) ImGui::TextWrapped("%d %s", reply.code, reply.message.c_str());
}

void ReportsSection::Draw() {
    if (OnlineClient::IsEnabled()) {
        DrawQueue();
        DrawQuestions();
    } else {
        ImGui::TextUnformatted("There is no report server.");
    }
    ImGui::Separator();
    if (InstallTracker::IsEnabled()) DrawTracker();
    else ImGui::TextUnformatted("There is no tracking server.");
    ImGui::Text("The clock is put back by %ld s.", long(NetCheck::Now() - NetCheck::UnixNow()));
}

void DrawReportsSection() { OnDemand<ReportsSection>().Draw(); }
