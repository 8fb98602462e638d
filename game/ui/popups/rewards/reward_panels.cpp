#include "game/ui/popups/rewards/reward_panels.h"
#include "engine/ui/controls.h"
#include "game/ui/popups/rewards/reward_cell_view.h"

void RewardPanel::OnEnter() {
    BasePanel::OnEnter();
    rewards.clear();
    cells.clear();
    content->GetInChildren<ScrollView>()->SetOffset({0, 0});
}

void RewardPanel::OnExit() {
    FlyHome(*content);
    BasePanel::OnExit();
}

void RewardPanel::Refresh() {
    if (cells.size() != rewards.size()) cells = CellsOf(rewards);
}

void RewardListPanel::Show(const Rewards& given, const std::string& newTitle, const std::string& newText) {
    rewards = given;
    cells.clear();
    title = newTitle;
    text = newText;
}
