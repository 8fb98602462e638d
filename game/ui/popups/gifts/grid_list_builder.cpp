#include "game/ui/popups/gifts/grid_list_builder.h"
#include "engine/ui/controls.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gifts.h"
#include "game/ui/popups/gifts/gift_views.h"

#include <algorithm>

void GridListBuilder::OnEnter() {
    BasePanel::OnEnter();
    mode = GameDataManager::get_Instance().savedEnumA;
    if (mode == GameMode::Endless) mode = GameMode::Adventure;
    window.clear();
    for (const MilestoneRecord* each : ConfigTableLoader::CollectListWindow(mode))
        window.push_back({.id = each->data->id,
                          .level = each->data->level,
                          .stage = each->data->stage,
                          .rewards = CellsOf(each->data->GetRewards(mode))});
    Read();
    const auto waiting = std::ranges::find_if(window, &Milestone::isReached);
    const auto lastClaimed = std::ranges::find_if(window.rbegin(), window.rend(), &Milestone::isClaimed);
    Select(static_cast<int>((waiting == window.end() ? lastClaimed.base() : waiting) - window.begin()));
}

void GridListBuilder::Read() {
    for (Milestone& each : window) {
        const int state = ConfigTableLoader::GetMilestone(each.id, mode)->state;
        each.isAhead = state == MilestoneRecord::Unreached;
        each.isReached = state == MilestoneRecord::Reached;
        each.isClaimed = state == MilestoneRecord::Claimed;
    }
    shown = {};
}

void GridListBuilder::Refresh() {
    hasNext = selected + 1 < std::ssize(window);
    if (selected < std::ssize(window) && window[selected].id != shown.id) shown = window[selected];
}

void GridListBuilder::Select(int index) {
    selected = std::clamp(index, 0, std::max(static_cast<int>(window.size()) - 1, 0));
}

void GridListBuilder::Claim() {
    ShowGiven(ClaimMilestone(shown.id, mode));
    Read();
    Tweens::Start(this).Unscaled().Interval(0.2f).Callback([this, next = selected + 1] { Select(next); });
}

void GridListBuilder::UpdateCellScales() {
    const auto view = content->GetInChildren<ScrollView>();
    const float place = view->snap > 0 ? view->Offset().x / view->snap : 0;
    float index = 0;
    for (const auto& cell : view->content->gameObject.Children())
        cell->transform.localScale = Vec3(std::max(0.5f, 1 - std::abs(index++ - place) / 2));
}
