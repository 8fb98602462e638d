#include "game/ui/popups/run/wheel_panels.h"
#include "game/core/sound_manager.h"
#include "game/data/player/counter_store.h"
#include "game/run/level_controller.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/skill_gained_panel.h"
#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/ui/popups/run/names.h"

#include <cmath>

constexpr int extraEvent = 10107;  // what he has on the wheel when it turns for a video

void LevelWheelPanel::Offer() {
    sectors.clear();
    for (const LevelDrop& each : Goods()) sectors.push_back(CellOf(each));
    canSpin = true;
    won = -1;
    angle = 0;
    if (LevelController::get_Instance().picked >= 0) LevelWheelPanel::Spin();  // it was turning, and goes on
}

void LevelWheelPanel::OnExit() {
    Tweens::Kill(this);
    EventPanel::OnExit();
}

void LevelWheelPanel::Spin() {
    if (!std::exchange(canSpin, false)) return;
    if (Goods().empty()) return Turn(0);  // the gallery's wheel gives nothing
    int& sector = LevelController::get_Instance().picked;
    if (sector < 0) {
        const LevelDrop* drawn = RandomUtil::WeightedChoice(Goods());
        sector = drawn ? static_cast<int>(drawn - Goods().data()) : 0;
    }
    Turn(sector);
}

// The wheel speeds up, turns, and comes to rest without a jump in its speed.
void LevelWheelPanel::Turn(int sector) {
    constexpr float speed = 700, rising = 1, turning = 1.5f, falling = 3.5f;  // degrees per second; seconds
    const float full = angle - speed * rising / 2, rest = speed * falling / 3;
    const float target =
        360.0f * static_cast<float>(sector) / static_cast<float>(std::max<std::size_t>(sectors.size(), 1));
    const float end = target - 360 * std::ceil((target - (full - speed * turning - rest)) / 360);
    const Ref<LevelWheelPanel> self = *this;
    Tweens::Start(this)
        .Unscaled()
        .Append(ValueTo(self, &LevelWheelPanel::angle, full).In(rising).With(Ease::InQuad))
        .Append(ValueTo(self, &LevelWheelPanel::angle, end + rest).In((full - end - rest) / speed).With(Ease::Linear))
        .Append(ValueTo(self, &LevelWheelPanel::angle, end).In(falling).With(Ease::OutCubic))
        .Callback([this, sector] {
            won = sector;
            SoundManager::PlaySound(Sounds::wheelStop);
            Stop();
        });
}

void LevelWheelPanel::Animate() {
    EventPanel::Animate();
    GameObject& wheel = *content->Find(Parts::wheel);
    wheel.transform.localRotation = FromEuler({0, 0, angle});
    const auto& cells = wheel.Children();
    const float step = 360.0f / static_cast<float>(std::max<std::size_t>(cells.size(), 1));
    for (std::size_t i = 0; i < cells.size(); ++i)
        cells[i]->transform.localRotation = FromEuler({0, 0, -step * static_cast<float>(i)});
    if (std::exchange(passed, static_cast<int>(std::floor(angle / step + 0.5f))) != passed && !canSpin) Tick();
}

// The pointer is struck by the nail between two sectors.
void LevelWheelPanel::Tick() {
    SoundManager::PlayOneShot(Sounds::wheelTick);  // none may be missing, however fast they come
    const Ref<GameObject> pointer = content->Find(Parts::pointer);
    Tweens::Kill(pointer);
    pointer->transform.localRotation = FromEuler({0, 0, 14});
    Tweens::Start(pointer).Unscaled().Append(RotateTo(pointer, {0, 0, 0}).In(0.12f));
}

void TreasureWheelPanel::Offer() {
    isExtra = LevelController::get_Instance().eventId == extraEvent;
    extraLeft = mostExtraSpins - CounterStore::Get(SaveKeys::extraSpins);
    LevelWheelPanel::Offer();
}

void TreasureWheelPanel::Spin() {
    if (!isExtra) return LevelWheelPanel::Spin();
    const auto spin = [this] {
        if (!PanelManager::IsOpen<TreasureWheelPanel>()) return;  // he walked on before the video began
        CounterStore::Add(SaveKeys::extraSpins, 1);
        LevelWheelPanel::Spin();
    };
    if (canSpin) RewardVideoOffer::Start(this, Offers::wheel, spin, {}, WhereInTheRun());
}

bool TreasureWheelPanel::MayTurnAgain() const {
    return !isExtra && CounterStore::Get(SaveKeys::extraSpins) < mostExtraSpins &&
           RewardVideoOffer::HowToPay(Offers::wheel) != RewardVideoOffer::Pay::Gems;
}

// What he wins is his at once, and what comes next is settled, whenever the game is closed.
void TreasureWheelPanel::Stop() {
    LevelWheelPanel::Stop();
    bool turnsAgain = false;
    std::vector<SkillGainedPanel::Gained> skills;
    if (!Goods().empty()) {
        const LevelDrop gain = Goods().at(won);
        if (gain.kind == LevelDrop::Skill) skills.push_back(SkillGainedPanel::Gain(gain.id));
        else Give(gain);
        turnsAgain = MayTurnAgain();
        if (turnsAgain) OfferExtra();
        else Conclude();
    }
    Tweens::Start(this).Unscaled().Interval(1.4f).Callback([=, this] {
        if (turnsAgain) DrawAndOffer();
        else CloseTop();
        if (!skills.empty()) PanelManager::PushPanel<SkillGainedPanel>(PanelId::SkillGained).Show(skills);
    });
}

void TreasureWheelPanel::OfferExtra() {
    LevelController& run = LevelController::get_Instance();
    run.EndMeeting();
    run.met = RoomReward::Stranger, run.eventId = extraEvent;
}
