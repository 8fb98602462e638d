#include "game/data/program/resource_version.h"
#include "game/framework/app_bootstrap.h"
#include "game/online/http_client.h"
#include "game/online/reports/net_check.h"
#include "game/online/update/update_state.h"
#include "game/screens/developer/online_page.h"
#include "game/services/ads/remote_config.h"

#include <fmt/format.h>
#include <imgui/imgui.h>
#include <imgui/imgui_stdlib.h>

#include <filesystem>

namespace {
struct UpdateSection {
    bool isChecking = false;
    float progress = 0;
    std::string result, offer, accepted;
    std::string address, file, found;  // of a bundle; of any file
    std::shared_ptr<UpdateState> steps = std::make_shared<UpdateState>();

    void Draw();
    void Check();
    void TakeSteps();
    void AskForProgram();
    void AskForApproval();
    void DrawFiles();
};
}

static std::string TextOf(int code) {
    static constexpr const char* texts[] = {
        "Version {} counts now.",    "There is no network.",    "The game's own data have no version.",
        "The server lists nothing.", "The server's are older.", "These are the newest.",
        "The package didn't come.",  "The package is no good.", "The steps don't fit together.",
        "It was cancelled."};
    return fmt::format(fmt::runtime(texts[code]), ResourceVersion::get_Current().text);
}

// Answers come while the same game runs, so this is still there.
void UpdateSection::Check() {
    isChecking = true;
    result.clear();
    Service<ResourceVersion>().isCancelled = false;
    ResourceVersion::CheckForUpdate([this](int code) { isChecking = false, result = TextOf(code); },
                                    [this](float share) { progress = share; });
}

void UpdateSection::TakeSteps() {
    steps = std::make_shared<UpdateState>();
    ResourceVersion::StartUpdate(steps);
}

void UpdateSection::AskForProgram() {
    const auto tell = [this](bool isOffered, const std::string& version, const std::string& text) {
        offer = isOffered ? version + ": " + text : "None for us.";
    };
    RemoteConfig::CheckForUpdate(tell, 10);
}

void UpdateSection::AskForApproval() {
    AppBootstrap::CheckResourceVersion([this](int result, const ResponseInfo* newer) {
        static constexpr const char* texts[] = {"The server doesn't answer.", "The server accepts them.",
                                                "The server doesn't know them."};
        accepted = texts[result];
        if (newer) accepted += fmt::format(" Newer: {}, {} {}", newer->text1, newer->text2, newer->text3);
    });
}

// Data that come by themselves, and what tells whether a file is the same elsewhere.
void UpdateSection::DrawFiles() {
    const auto tell = [this](const WebRequestHandle& answer) {
        found = answer.HasError() ? answer.ErrorText() : "The bundle is whole.";
    };
    ImGui::InputText("Address", &address);
    ImGui::SameLine();
    if (ImGui::Button("Fetch")) HttpClient().GetBundle({}, address, tell, 10);
    ImGui::InputText("File", &file);
    ImGui::SameLine();
    if (ImGui::Button("MD5"))
        found = std::filesystem::is_regular_file(file) ? NetCheck::FileMd5(file) : "It isn't there.";
    ImGui::TextWrapped("%s", found.c_str());
}

void UpdateSection::Draw() {
    const VersionInfo& current = ResourceVersion::get_Current();
    ImGui::Text("%s data %s", current.hasUpdate ? "Downloaded" : "Built-in", current.text.c_str());
    const bool isBusy = isChecking || (steps->status != UpdateState::Created && !steps->IsDone());
    ImGui::BeginDisabled(isBusy);
    if (ImGui::Button("Newest data")) Check();
    ImGui::SameLine();
    if (ImGui::Button("Step by step")) TakeSteps();
    ImGui::EndDisabled();
    ImGui::SameLine();
    if (ImGui::Button("Cancel")) ResourceVersion::Cancel();
    ImGui::SameLine();
    if (ImGui::Button("Begin anew")) AppBootstrap::LoadAll();
    if (isChecking) ImGui::ProgressBar(progress);
    else ImGui::TextUnformatted(result.c_str());
    if (steps->IsDone()) ImGui::TextUnformatted(TextOf(steps->status).c_str());
    else if (isBusy && !isChecking) {
        ImGui::ProgressBar(steps->progress);
        ImGui::Text("Package %d of %d: %ld of %ld bytes", steps->currentPart, steps->partCount, steps->downloadedBytes,
                    steps->totalBytes);
    }
    if (ImGui::Button("New program")) AskForProgram();
    ImGui::SameLine();
    ImGui::TextUnformatted(offer.c_str());
    if (ImGui::Button("May these data count?")) AskForApproval();
    ImGui::SameLine();
    ImGui::TextUnformatted(accepted.c_str());
    DrawFiles();
}

void DrawUpdateSection() { OnDemand<UpdateSection>().Draw(); }
