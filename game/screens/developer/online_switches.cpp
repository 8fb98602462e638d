#include "game/data/player/saved_data_manager.h"
#include "game/data/program/settings_values.h"
#include "game/online/switches/condition_evaluator.h"
#include "game/online/switches/config_switches.h"
#include "game/progress/day_counter_keys.h"
#include "game/run/game_root.h"
#include "game/services/analytics.h"

#include <fmt/format.h>
#include <imgui/imgui.h>
#include <imgui/imgui_stdlib.h>

// What the server has switched, and a place to try conditions.

static void Line(const std::string& text) { ImGui::TextUnformatted(text.c_str()); }

static void DrawTable(const char* title, const ConfigSwitches::Table& table) {
    if (table.Count() == 0 || !ImGui::TreeNode(title)) return;
    for (const auto& [name, value] : table) Line(fmt::format("{}: {}", name, value));
    ImGui::TreePop();
}

static void DrawMeanings() {
    const std::pair<const char*, bool> all[] = {
        {"Festival", GameRoot::GetSwitch()},
        {"Season", GameRoot::IsVersionSwitchOn()},
        {"No jester", GameRoot::GetConditionValue()},
        {"Links", GameRoot::IsConditionReached()},
        {"Sale", GameRoot::IsSwitchOn()},
        {"News", ConfigSwitches::IsVersionAtMostSwitch()},
        {"This country", ConfigSwitches::IsCountryListed()},
    };
    std::string on;
    for (const auto& [name, isOn] : all)
        if (isOn) on += std::string(on.empty() ? "" : ", ") + name;
    Line("On: " + (on.empty() ? "nothing" : on));
    Line("Group of players: " + ConfigSwitches::GetSavedText());
}

// What some functions want to know; the others nothing.
static std::vector<std::string> ArgumentsOf(const std::string& function) {
    std::vector<std::string> all;
    if (function == MemberName(ConditionBuiltin::CountToday))
        for (const auto& [name, number] : TypeOf<Counter>().members) all.emplace_back(name);
    else if (function == MemberName(ConditionBuiltin::IsNew))
        for (const auto& [name, record] : TableRegistry<NoticeRecord>::get_Records()) all.push_back(name);
    else if (function == MemberName(ConditionBuiltin::CountDays)) all = {"sessions", "days_played"};
    else if (function == MemberName(ConditionBuiltin::Resource)) all = {"energy", "timed_offer"};
    else all = {""};
    return all;
}

// With their present values. A click puts one into the condition.
static void DrawFunctions(std::string& condition) {
    if (!ImGui::TreeNode("Functions")) return;
    for (const auto& [name, function] : ConditionEvaluator::GetFunctions())
        for (const std::string& argument : ArgumentsOf(name)) {
            const std::string call = argument.empty() ? name : fmt::format("{}[{}]", name, argument);
            const std::string value =
                function.textGetter ? function.GetText(argument) : fmt::format("{:g}", function.GetNumber(argument));
            if (ImGui::Selectable(fmt::format("{} = {}", call, value).c_str())) condition += call;
        }
    ImGui::TreePop();
}

static void DrawSigns() {
    if (!ImGui::TreeNode("Signs")) return;
    for (const auto& each : ConditionEvaluator::GetOperators()) Line(fmt::format("{:5} {}", each.sign, each.meaning));
    ImGui::TreePop();
}

void DrawSwitchesSection() {
    struct Trial {
        std::string condition = "PlayMinutes > 30 & CountToday[BoxesOpened] == 0", answer;
    };
    Trial& trial = OnDemand<Trial>();
    DrawMeanings();
    if (ImGui::Button("Fetch")) ConfigSwitches::Fetch();
    DrawTable("Since the start", ConfigSwitches::GetLive());
    DrawTable("Kept", ConfigSwitches::GetSaved());
    ImGui::InputText("Condition", &trial.condition);
    if (ImGui::Button("Try")) {
        trial.answer = "…";
        ConditionEvaluator::EvaluateAsync(trial.condition, [&trial](std::optional<bool> holds) {
            trial.answer = !holds ? "it makes no sense: see the log" : *holds ? "it holds" : "it doesn't hold";
        });
    }
    ImGui::SameLine();
    Line(trial.answer);
    // For DaysSinceMark, FirstMarkDays and FirstMarkPlayedDays.
    if (ImGui::Button("Mark today")) SettingsValues::MarkDay(Analytics::GetDayIndex(), Analytics::GetDaysSinceFirst());
    DrawFunctions(trial.condition);
    DrawSigns();
}
