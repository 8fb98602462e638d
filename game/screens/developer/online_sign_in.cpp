#include "game/screens/developer/online_page.h"
#include "game/ui/popups/account/account_sync.h"

#include <imgui/imgui.h>

// The sign-in to the game's server, which nothing in the game asks for yet.
void DrawSignInSection() {
    if (ImGui::Button("Fetch my game")) {
        AccountSync::RestoreArchive();
        if (!AccountSync::Flow().busy) AccountSync::RefreshState();
    }
    ImGui::SameLine();
    if (ImGui::Button("Something needs a sign-in")) AccountSync::RequireLogin({});
}
