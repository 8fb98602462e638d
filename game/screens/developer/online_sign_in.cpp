#include "game/screens/developer/online_page.h"
#include "game/ui/popups/account/account_sync.h"

#include <fmt/format.h>
#include <imgui/imgui.h>

// The sign-in to the game's server, which nothing in the game asks for yet.

namespace {
struct SignInTrial {
    std::string answer;
};
}

void DrawSignInSection() {
    std::string& answer = OnDemand<SignInTrial>().answer;
    const auto tell = [&answer](int result) { answer = result > 0 ? "He is signed in." : "He is not signed in."; };
    const auto show = [&answer](int code, const std::string& text, const auto&...) {
        answer = fmt::format("{} {}", code, text);
    };
    if (ImGui::Button("Fetch my game")) {
        AccountSync::RestoreArchive();
        if (!AccountSync::Flow().busy) AccountSync::RefreshState();
    }
    ImGui::SameLine();
    if (ImGui::Button("Something needs a sign-in")) AccountSync::RequireLogin({});
    if (ImGui::Button("Who is signed in?")) AccountSync::CheckAndSync(tell, false);
    ImGui::SameLine();
    if (ImGui::Button("And fetch his game")) AccountSync::CheckAndSync(tell, true);
    if (ImGui::Button("Make up a name")) UserSession::MakeRandomName(show);
    ImGui::SameLine();
    if (ImGui::Button("A list that isn't there")) UserSession::QueryUnavailable(show);
    ImGui::TextUnformatted(answer.c_str());
}
