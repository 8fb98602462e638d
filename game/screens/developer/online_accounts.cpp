#include "game/data/player/saved_data_manager.h"
#include "game/data/program/app.h"
#include "game/data/program/settings_values.h"
#include "game/framework/app_bootstrap.h"
#include "game/save/kept_saves.h"
#include "game/screens/developer/online_page.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/services/accounts/install_identity.h"

#include <imgui/imgui.h>

// The player's account, the saves that others have replaced, and what doesn't fit about this installation.

static void DrawAccount() {
    if (!CloudSaveManager::IsSignedIn()) {
        ImGui::TextUnformatted("Nobody is signed in.");
        if (ImGui::Button("Sign in")) CloudSaveManager::SignIn(false, {});
        return;
    }
    ImGui::Text("%s, %s", CloudSaveManager::GetPlayerName()->c_str(), CloudSaveManager::GetPlayerId()->c_str());
    if (ImGui::Button("Upload")) CloudSaveManager::UploadSave({}, false);
    ImGui::SameLine();
    if (ImGui::Button("Achievements")) CloudSaveManager::ShowAchievements();
    ImGui::SameLine();
    if (ImGui::Button("Scores")) CloudSaveManager::ShowLeaderboards({});
    ImGui::SameLine();
    if (ImGui::Button("Sign out")) CloudSaveManager::SignOut();
}

static void DrawKeptSaves() {
    ImGui::TextUnformatted("Saves that were replaced");
    for (const std::string& each : SaveStore::Kept().GetNames()) {
        ImGui::PushID(each.c_str());
        if (ImGui::Button("Bring back") && SaveStore::BringBack(each)) {
            App::FlushSaveIndex();
            AppBootstrap::LoadAll();
        }
        ImGui::PopID();
        ImGui::SameLine();
        ImGui::TextUnformatted(each.c_str());
    }
}

static void DrawInstallation() {
    ImGui::Text("%s plays here.", SettingsValues::GetDisplayName().c_str());
    ImGui::Text("Data: at first version %d, before the last change %d, now %d", SavedDataManager::GetFirstVersion(),
                SavedDataManager::GetPreviousVersion(), SavedDataManager::GetCurrentVersion());
    for (const PendingNotice& each : InstallIdentity::GetPending())
        ImGui::Text("Notice %d: %s", each.kind, each.text.c_str());
}

void DrawAccountsSection() {
    DrawAccount();
    DrawKeptSaves();
    DrawInstallation();
}
