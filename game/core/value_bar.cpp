#include "game/core/value_bar.h"
#include "engine/base/clock.h"
#include "engine/motion/tweens.h"
#include "engine/ui/ui.h"
#include "game/core/effects/popup_text.h"
#include "game/core/names.h"
#include "game/core/object_pool.h"

#include <fmt/format.h>

#include <algorithm>

constexpr std::size_t mostPopups = 6;

static void Fill(Ref<Image> image, float share) {
    if (image) image->fillAmount = std::clamp(share, 0.0f, 1.0f);
}

static void Show(Ref<GameObject> object, bool visible) {
    if (object) object->SetActive(visible);
}

void ValueBar::OnEnable() {  // the pool may have it from another unit
    initialised = false;
    extra = peakExtra = 0;
    onExtraGone = nullptr;
    for (const Ref<Image>& each : {valueFill, trailFill}) Fill(each, 1);
    Show(track, !hidesWhenFull);
    ShowMark(false);
}

float ValueBar::ShareOf(int amount) const {
    const float filled = static_cast<float>(amount) * static_cast<float>(segments) / static_cast<float>(maximum);
    return amount > 0 && amount < maximum ? filled - std::ceil(filled) + 1 : filled;
}

void ValueBar::SetValue(int newValue, int shownExtra, int newMaximum) {
    if (!std::exchange(initialised, true)) value = newMaximum;
    maximum = newMaximum;
    const float share = ShareOf(newValue);
    Fill(valueFill, share);
    if (newValue > value) Fill(trailFill, share);  // a falling value is followed in Update
    value = std::min(newValue, maximum);
    ShowExtra(shownExtra);
    if (!valueText) return;
    const int percent = static_cast<int>(100.0 * value / std::max(maximum, 1));
    valueText->text = fmt::format(fmt::runtime(valueFormat), value, maximum, percent);
}

void ValueBar::AddExtra(int amount) {
    const int now = std::min(std::max(extra + amount, 0), 2 * maximum - value);
    const bool isGone = extra > 0 && now <= 0;
    if (now > extra) peakExtra = now;
    extra = std::max(now, 0);
    ShowExtra(extra);
    if (const auto call = isGone ? onExtraGone : nullptr) call();  // a copy, since it may set another
}

void ValueBar::ShowExtra(int shown) {
    const int overflow = shown > 0 ? shown + value - maximum : 0;
    if (extraFill) Show(extraFill->gameObject, shown > 0);
    if (overflowFill) Show(overflowFill->gameObject, overflow > 0);
    if (shown > 0) Fill(extraFill, static_cast<float>(shown + value) / maximum);
    if (overflow > 0) Fill(overflowFill, static_cast<float>(overflow) / maximum);
    Show(track, !hidesWhenFull || value < maximum || shown > 0);
}

void ValueBar::ShowPopupText(const HitDisplay& display, int number) {
    const bool isWord = display.kind == HitDisplay::Kind::Dodged || display.kind == HitDisplay::Kind::Blocked;
    if (number == 0 && !isWord) return;
    if (popups.size() == mostPopups) ObjectPool::Recycle(popups.front()->gameObject);
    const auto popup = ObjectPool::Spawn(Prefabs::popupText, {}, transform.Position());
    if (popup) popup->Get<PopupText>()->Show(*this, display, number);
}

void ValueBar::ShowMark(bool show) {
    if (!mark || mark->IsActiveSelf() == show) return;
    mark->SetActive(show);
    if (!show) return Tweens::Kill(this);
    const auto move = [this](float height, float seconds) { return MoveLocalYTo(mark, height).In(seconds); };
    mark->transform.localPosition = {0, 150, 0};
    Tweens::Start(this).Append(move(30, 0.1f)).OnComplete([=, this] {
        Tweens::Start(this).Append(move(45, 0.2f)).Append(move(30, 0.1f)).Loops(endless);
    });
}

void ValueBar::SetIcon(const std::string& picture) {
    if (!icon) return;
    icon->sprite = picture;
    Show(icon->gameObject.Parent(), !picture.empty());
}

void ValueBar::SetRootActive(bool active) { Show(root, active); }
void ValueBar::SetTimerVisible(bool visible) { Show(timerObject, visible); }
void ValueBar::SetTimerFill(float share) { Fill(timerFill, share); }
void ValueBar::ShowChargeGauge() { Show(chargeObject, true); }
void ValueBar::SetChargeFill(float share) { Fill(chargeFill, share); }
void ValueBar::SetChargeSprite(bool ready) {
    if (chargeFill) chargeFill->sprite = ready ? Pictures::chargeReady : Pictures::chargeWaiting;
}

void ValueBar::Update() {
    if (trailFill && valueFill) Fill(trailFill, std::max(trailFill->fillAmount - DeltaTime(), valueFill->fillAmount));
}
