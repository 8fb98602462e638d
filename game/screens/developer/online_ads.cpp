#include "game/screens/developer/online_page.h"
#include "game/services/ads/remote_config.h"

#include <fmt/format.h>
#include <imgui/imgui.h>

// The ad configuration in force, and what the player has decided about ads.

static void DrawConfiguration() {
    const RemoteConfigInfo& info = RemoteConfig::get_Info();
    std::string features;
    for (int bit = 0; bit < 32; ++bit)
        if (RemoteConfig::HasFeatureBit(bit)) features += fmt::format(" {}", bit);
    ImGui::Text("%s version %d, extra value %d, features:%s", info.usingServerCopy ? "Downloaded" : "Built-in",
                info.version, RemoteConfig::get_ExtraValue(), features.empty() ? " none" : features.c_str());
    for (const auto& [key, text] : info.texts) ImGui::TextWrapped("%s: %s", key.c_str(), text.c_str());
    if (ImGui::Button("Fetch for the next start")) RemoteConfig::FetchServerConfig();
}

static void DrawOccasion(const char* name) {
    ImGui::PushID(name);
    const AdPlacementList::Progress progress = RemoteConfig::GetTriggerProgress(name);
    if (ImGui::Button("Show")) RemoteConfig::ShowOrStart(name);
    ImGui::SameLine();
    if (ImGui::Button("Only if ready")) RemoteConfig::TryShowAd(name, "developers", {});
    ImGui::SameLine();
    ImGui::Text("%s: %s", name, RemoteConfig::CanShowTrigger(name, 0) ? "ready" : "nothing loaded");
    ImGui::Text("%d places on %d pages of %d, which may take %d s each and %d s together", progress.count,
                RemoteConfig::GetTriggerPageCount(name), RemoteConfig::GetTriggerPageSize(name),
                RemoteConfig::GetTriggerSecondsPerPage(name), RemoteConfig::GetTriggerWaitSeconds(name));
    ImGui::PopID();
}

void DrawAdsSection() {
    DrawConfiguration();
    bool areRemoved = RemoteConfig::get_AdsRemoved();
    if (ImGui::Checkbox("The player has bought them away", &areRemoved))
        areRemoved ? RemoteConfig::SetAdsRemoved(false) : RemoteConfig::ClearAdsRemoved();
    if (ImGui::Button("Load all")) RemoteConfig::StartAllTriggers();
    for (const char* each : {AdTriggers::anyTime, AdTriggers::interstitial, AdTriggers::startup}) DrawOccasion(each);
}
