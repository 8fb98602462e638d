#include "game/ui/popups/gifts/level_reward_road.h"
#include "game/progress/game_data_manager.h"

#include <algorithm>

static constexpr float piece = 360;  // of the road: each level stands in the middle of its own

void LevelRewardRoad::OnEnter() {
    BasePanel::OnEnter();
    Read();
    PlayClaimSequence();
}

// How far the player has come, in pieces of the road. The first reward is that of level 2.
static float Way() {
    const PlayerLevelState& state = GameDataManager::get_Instance().playerLevel;
    const float done =
        static_cast<float>(state.experience) / static_cast<float>(std::max(GameDataManager::GetExperienceNeeded(), 1));
    if (state.level == 1) return done / 2;
    return static_cast<float>(state.level) - 1.5f + (state.level == GameDataManager::maxPlayerLevel ? 0.5f : done);
}

void LevelRewardRoad::Read() {
    levels.clear();
    for (const LevelRewardRecord* each : GameDataManager::GetLevelRewardRecords()) {
        LevelGift gift = LevelGift::Of(*each);
        gift.road = std::clamp(Way() - static_cast<float>(levels.size()), 0.0f, 1.0f);
        levels.push_back(gift);
    }
}

void LevelRewardRoad::MoveTo(int level) {
    const auto view = content->GetInChildren<ScrollView>();
    const auto place = std::ranges::find(levels, level, &LevelGift::level) - levels.begin();
    const float middle =
        (static_cast<float>(place) + 0.5f) * piece - view->gameObject.Get<RectTransform>()->Size().x / 2;
    view->GlideTo({std::clamp(middle, 0.0f, view->Room().x), 0});
}

void LevelRewardRoad::Locate() {
    int last = 0;
    for (const LevelGift& each : levels)
        if (each.isClaimed) last = each.level;
    MoveTo(std::max(last, levels.at(0).level));
}

void LevelRewardRoad::PlayClaimSequence() {
    Tweens::Kill(this);
    const LevelRewardRecord* next = GameDataManager::FindPendingLevelReward();
    isWalking = next;
    if (!next) return;
    const int level = next->data->id;
    Tweens::Start(this)
        .Unscaled()
        .Interval(1)
        .Callback([=, this] { MoveTo(level); })
        .Interval(0.4f)
        .Callback([=, this] {
            ShowGiven(ClaimLevel(level));
            Read();
            PlayClaimSequence();
        });
}
