#include "game/ui/popups/gifts/level_reward_road.h"
#include "game/core/sound_manager.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/ui/widgets/loop_scroll_list.h"

#include <algorithm>

static constexpr float piece = 360;  // of the road: each level stands in the middle of its own

void LevelRewardRoad::OnEnter() {
    BasePanel::OnEnter();
    Read();
    content->GetInChildren<LoopScrollList>()->JumpTo(LastClaimed(), ScrollDirection::Left);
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

int LevelRewardRoad::LastClaimed() const {
    int last = 0;
    for (int i = 0; i < std::ssize(levels); ++i)
        if (levels[i].isClaimed) last = i;
    return last;
}

void LevelRewardRoad::MoveTo(int place) {
    const auto view = content->GetInChildren<ScrollView>();
    const float window = view->gameObject.Get<RectTransform>()->Size().x;
    view->GlideTo({std::clamp((static_cast<float>(place) + 0.5f) * piece - window / 2, 0.0f, view->Room().x), 0});
}

void LevelRewardRoad::PlayClaimSequence() {
    Tweens::Kill(this);
    const LevelRewardRecord* next = GameDataManager::FindPendingLevelReward();
    isWalking = next;
    if (!next) return;
    const int level = next->data->id;
    const auto place = static_cast<int>(std::ranges::find(levels, level, &LevelGift::level) - levels.begin());
    Tweens::Start(this)
        .Unscaled()
        .Interval(0.8f)
        .Callback([=, this] { MoveTo(place); })
        .Interval(0.4f)
        .Callback([=, this] {
            SoundManager::PlaySound(Sounds::reward);
            ShowGiven(ClaimLevel(level), content->FindBelow(std::to_string(place)));
            Read();
            PlayClaimSequence();
        });
}
