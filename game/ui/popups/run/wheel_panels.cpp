#include "game/ui/popups/run/wheel_panels.h"
#include "game/core/sound_manager.h"
#include "game/data/player/counter_store.h"
#include "game/run/level_controller.h"
#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/ui/popups/run/names.h"

#include <cmath>

void LevelWheelPanel::Load(int eventId) {
    entries = LevelDropTable::BuildLevelDrops(SkillRow::Boon, eventId);
    sectors.clear();
    for (const LevelDrop& each : entries) sectors.push_back(CellOf(each));
    canSpin = true;
    won = chosen = -1;
    angle = 0;
}

void LevelWheelPanel::OnExit() {
    Tweens::Kill(this);
    EventPanel::OnExit();
}

void LevelWheelPanel::Spin() {
    if (!std::exchange(canSpin, false)) return;
    const LevelDrop* drawn = RandomUtil::WeightedChoice(entries);
    chosen = drawn ? static_cast<int>(drawn - entries.data()) : 0;  // the gallery's wheel gives nothing

    // It speeds up, turns, and comes to rest without a jump in its speed.
    constexpr float speed = 700, rising = 1, turning = 1.5f, falling = 3.5f;  // degrees per second; seconds
    const float full = angle - speed * rising / 2, rest = speed * falling / 3;
    const float target = 360.0f * static_cast<float>(chosen) / static_cast<float>(sectors.size());
    const float end = target - 360 * std::ceil((target - (full - speed * turning - rest)) / 360);
    const Ref<LevelWheelPanel> self = *this;
    Tweens::Start(this)
        .Unscaled()
        .Append(ValueTo(self, &LevelWheelPanel::angle, full).In(rising).With(Ease::InQuad))
        .Append(ValueTo(self, &LevelWheelPanel::angle, end + rest).In((full - end - rest) / speed).With(Ease::Linear))
        .Append(ValueTo(self, &LevelWheelPanel::angle, end).In(falling).With(Ease::OutCubic))
        .Callback([this] { Stop(); });
}

void LevelWheelPanel::Stop() {
    won = chosen;
    SoundManager::PlaySound(Sounds::wheelStop);
    spinFinished.Send();
}

void LevelWheelPanel::Animate() {
    EventPanel::Animate();
    GameObject& wheel = *content->Find(Parts::wheel);
    wheel.transform.localRotation = FromEuler({0, 0, angle});
    const auto& cells = wheel.Children();
    const float step = 360.0f / static_cast<float>(std::max<std::size_t>(cells.size(), 1));
    for (std::size_t i = 0; i < cells.size(); ++i)
        cells[i]->transform.localRotation = FromEuler({0, 0, -step * static_cast<float>(i)});
    if (std::exchange(passed, static_cast<int>(std::floor(angle / step + 0.5f))) != passed && chosen >= 0) Tick();
}

// The pointer is struck by the nail between two sectors.
void LevelWheelPanel::Tick() {
    SoundManager::PlaySound(Sounds::wheelTick);
    const Ref<GameObject> pointer = content->Find(Parts::pointer);
    Tweens::Kill(pointer);
    pointer->transform.localRotation = FromEuler({0, 0, 14});
    Tweens::Start(pointer).Unscaled().Append(RotateTo(pointer, {0, 0, 0}).In(0.12f));
}

void TreasureWheelPanel::Offer() {
    LevelWheelPanel::Offer();
    event = LevelController::get_Instance().eventId;
    Open(false);
}

void TreasureWheelPanel::Open(bool extra) {
    constexpr int extraEvent = 10107;
    isExtra = extra;
    extraLeft = mostExtraSpins - CounterStore::Get(SaveKeys::extraSpins);
    if (extra) Load(extraEvent);
}

void TreasureWheelPanel::Spin() {
    if (!isExtra) return LevelWheelPanel::Spin();
    if (canSpin)
        RewardVideoOffer::Start(
            this, Offers::wheel, [this] { SpinAgain(); }, {}, WhereInTheRun());
}

// Until it stands still, the stranger counts as met once more. So whoever closes the game meanwhile finds his wheel again.
void TreasureWheelPanel::SpinAgain() {
    LevelController& run = LevelController::get_Instance();
    run.met = RoomReward::Stranger, run.eventId = event;
    whenClosed = [&run] { run.met = RoomReward::None, run.eventId = 0; };
    CounterStore::Add(SaveKeys::extraSpins, 1);
    LevelWheelPanel::Spin();
}

void TreasureWheelPanel::Stop() {
    LevelWheelPanel::Stop();
    if (!HasWonSkill()) {
        if (!entries.empty()) Give(entries.at(chosen));
        Conclude();
    }
    Tweens::Start(this).Unscaled().Interval(1.4f).Callback([this] { AfterSpin(); });
}

bool TreasureWheelPanel::HasWonSkill() const { return !entries.empty() && entries.at(chosen).kind == LevelDrop::Skill; }

void TreasureWheelPanel::AfterSpin() {
    if (HasWonSkill()) return Take({entries.at(chosen)});
    const bool isOver = isExtra || CounterStore::Get(SaveKeys::extraSpins) >= mostExtraSpins;
    if (isOver || RewardVideoOffer::HowToPay(Offers::wheel) == RewardVideoOffer::Pay::Gems) CloseTop();
    else Open(true);
}
