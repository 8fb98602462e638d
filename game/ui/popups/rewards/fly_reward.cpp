#include "game/ui/popups/rewards/fly_reward.h"
#include "engine/base/random.h"
#include "engine/motion/tweens.h"
#include "engine/scene/scene.h"
#include "engine/ui/controls.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/ui/flying_cell.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/names.h"

#include <algorithm>

Ref<RewardTarget> RewardTarget::For(int item) {
    Ref<RewardTarget> best;
    for (const auto& each : Service<Scene>().root.GetAllInChildren<RewardTarget>(false)) {
        const bool isItsOwn = std::ranges::count(each->items, item);
        if (isItsOwn || (each->items.empty() && (!best || best->items.empty()))) best = each;
    }
    return best;
}

void RewardTarget::Greet(int item) {
    SoundManager::PlaySound(item == ItemIds::Coins ? Sounds::coin : item == ItemIds::Gems ? Sounds::gem : Sounds::item);
    Tweens::Kill(this);
    transform.localScale = Vec3(1);
    Tweens::Start(this).Unscaled().Append(PunchScale(gameObject, 0.4f).In(0.4f));
}

void FlyReward::Show(int item, int count, Ref<GameObject> from) {
    const Ref<RewardTarget> target = RewardTarget::For(item);
    if (!target) return;
    if (!from) from = Pointer::Selected();
    const auto icons = ObjectPool::Spawn(Prefabs::flyReward, PanelManager::NoticeLayer(), Vec3(0));
    if (from && from->IsActive()) icons->transform.SetPosition(MiddleOf(*from));
    icons->Get<FlyReward>()->Play(item, count, *target);
}

namespace {
struct Flights {
    std::vector<Ref<FlyReward>> all;  // also those that rest in the pool
};
}

void FlyReward::Awake() {
    auto& all = OnDemand<Flights>().all;
    std::erase_if(all, [](const auto& each) { return !each; });
    all.push_back(*this);
}

int FlyReward::CountFlying(int item) {
    std::ptrdiff_t count = 0;
    for (const Ref<FlyReward>& each : OnDemand<Flights>().all)
        if (each && each->item == item && each->gameObject.IsActive())
            count += std::ranges::count_if(each->gameObject.Children(),
                                           [](const auto& icon) { return icon->IsActiveSelf(); });
    return static_cast<int>(count);
}

void FlyReward::Play(int newItem, int count, RewardTarget& target) {
    item = newItem;
    const std::string picture = GameDataManager::GetRewardInfo(item).picture;
    const Vec3 goal = MiddleOf(target.gameObject);
    float delay = 0;
    for (const auto& icon : gameObject.Children()) {
        icon->SetActive(count-- > 0);
        if (!icon->IsActiveSelf()) continue;
        icon->Get<Image>()->sprite = picture;
        icon->transform.localPosition = {Service<Random>().Range(-100, 100), Service<Random>().Range(-100, 100), 0};
        icon->transform.localScale = Vec3(0);
        Tweens::Start(*icon)
            .Unscaled()
            .Append(ScaleTo(*icon, 0.8f).In(0.12f))
            .Interval(delay)
            .Append(MoveTo(*icon, goal).In(0.8f))
            .Join(ScaleTo(*icon, 0.45f).In(0.8f))
            .With(Ease::InCubic)
            .Callback(
                [icon = Ref<GameObject>(*icon), target = Ref<RewardTarget>(target), item = item, isFirst = delay == 0] {
                    icon->SetActive(false);
                    if (isFirst && target) target->Greet(item);
                });
        delay += 0.03f;
    }
    SoundManager::PlaySound(Sounds::flight);
    const auto all = static_cast<float>(gameObject.Children().size());
    Tweens::Start(this).Unscaled().Interval(1.1f + 0.03f * all).Callback([this] { ObjectPool::Recycle(gameObject); });
}
