#include "game/data/player/smooth_value.h"
#include "engine/base/clock.h"
#include "game/framework/per_frame_callbacker.h"

void SmoothValue::Start() {
    if (subscription == 0) subscription = Service<PerFrameCallbacker>().onFrame.Add(this, [this] { Step(); });
}

void SmoothValue::Stop() {
    if (subscription != 0) Service<PerFrameCallbacker>().onFrame.Remove(std::exchange(subscription, 0));
}

void SmoothValue::Step() {
    const double gap = target - current;
    const double delta = useScaledDelta ? DeltaTime() : PerFrameCallbacker::GetDeltaTime();
    const double step = speed >= 0 ? speed * delta : std::max(std::abs(gap) / -speed, minStep) * delta * 60;
    current = std::abs(gap) <= step ? target : current + std::copysign(step, gap);
}
