#include "game/screens/developer/online_page.h"
#include "game/online/consent.h"

#include <imgui/imgui.h>

// In game/screens/developer/online_....cpp.
void DrawAdsSection();
void DrawSignInSection();
void DrawAccountsSection();
void DrawReportsSection();
void DrawServerSection();
void DrawSwitchesSection();
void DrawUpdateSection();
static constexpr std::pair<const char*, void (*)()> sections[] = {
    {"Consent",
     [] {
         ImGui::TextUnformatted(Consent::IsGiven() ? "The player has agreed." : "No address counts yet.");
         if (!Consent::IsGiven() && ImGui::Button("Agree")) Consent::Give();
     }},
    {"Sign-in", DrawSignInSection},
    {"Account", DrawAccountsSection},
    {"Reports", DrawReportsSection},
    {"Game server", DrawServerSection},
    {"Switches", DrawSwitchesSection},
    {"New data", DrawUpdateSection},
    {"Ads", DrawAdsSection},
};

void DrawOnlinePage() {
    for (const auto& [title, draw] : sections)
        if (ImGui::TreeNode(title)) {
            draw();
            ImGui::TreePop();
        }
}
