#include "game/ui/popups/upgrades/reward_reel.h"
#include "engine/base/clock.h"
#include "engine/motion/tweens.h"
#include "game/core/sound_manager.h"
#include "game/progress/heroes/abilities.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/item_tip.h"
#include "game/ui/popups/upgrades/names.h"

#include <cmath>

void RewardReel::Awake() { pictures.resize(3); }

void RewardReel::RollToId(int ability, float seconds) {
    std::vector<RewardCell> all;
    for (const auto& [id, row] : DataTable<AbilityRow>::get_Rows()) all.push_back(AbilityCell(id));
    RollTo(AbilityCell(ability), std::move(all), seconds);
    tells = true;
}

void RewardReel::RollTo(const RewardCell& wanted, std::vector<RewardCell> others, float seconds) {
    result = wanted;
    choices = std::move(others);
    rolling = true;
    hasResult = tells = false;
    Tweens::Kill(this);
    Tweens::Start(this).Unscaled().Interval(seconds).Callback([this] { Stop(); });
}

void RewardReel::Update() {
    if (!rolling) return;
    const float seconds = Service<Clock>().unscaledDelta;
    way = std::fmod(way + speed * seconds, spacing);
    for (RewardCell& each : pictures) each = blur.Pick(choices);
    name = pictures[1].name;
    constexpr float pause = 0.07f;
    if ((sinceTick += seconds) < pause) return;
    sinceTick = 0;
    SoundManager::PlaySound(Sounds::reel);
}

// The result comes down into the window as the next one, so it never misses it.
void RewardReel::Stop() {
    rolling = false;
    pictures = {blur.Pick(choices), result, blur.Pick(choices)};
    name = result.name;
    hasResult = tells;
    way = -spacing;
    SoundManager::PlaySound(Sounds::reelStop);
    Tweens::Start(this).Unscaled().Append(ValueTo(Ref(*this), &RewardReel::way, 0.0f).In(0.3f).With(Ease::OutBack));
}

void RewardReel::Animate() {
    Screen::Animate();
    const auto& shown = gameObject.Find(Parts::pictures)->Children();
    for (std::size_t i = 0; i < shown.size(); ++i)
        shown[i]->transform.localPosition.y = spacing * (1 - static_cast<float>(i)) - way;
}

void RewardReel::OnResultClick() {
    if (hasResult) PanelManager::PushPanel<ItemTip>(PanelId::ItemTip).Show(result);
}
