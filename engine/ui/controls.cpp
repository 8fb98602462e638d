#include "engine/ui/controls.h"

#include <algorithm>

void Toggle::Awake() {
    if (on && group) group->current = this;
    Show(true);
    auto button = gameObject.Get<Button>();
    if (!button) button = gameObject.Add<Button>();
    button->onClick.Add(this, [this] {
        Set(!on);
        onClick.Send();
    });
}

void Toggle::Set(bool value, bool silently) {
    if (on == value) return;
    Ref<Toggle> old;
    if (group && value) old = std::exchange(group->current, this);
    else if (group && group->current == this) {
        if (!group->allowsNone) return;
        group->current = nullptr;
    }
    on = value;
    if (old && std::exchange(old->on, false)) old->Show(silently);
    Show(silently);
}

void Toggle::Show(bool silently) {
    if (mark) mark->SetActive(on);
    if (!silently) onChange.Send(on);
}

void Slider::LateUpdate() {
    const float share = max > min ? std::clamp((value - min) / (max - min), 0.0f, 1.0f) : 0;
    if (fill) fill->fillAmount = share;
    if (handle) handle->anchorMin.x = handle->anchorMax.x = share;
}

void Slider::Set(float wanted) {
    const float before = std::exchange(value, std::clamp(wanted, min, std::max(min, max)));
    if (value != before) onChange.Send(value);
}

void Slider::OnTouchDrag(const Touch& touch) {
    if (!handle || !AllowsInput(gameObject)) return;
    const auto track = handle->gameObject.Parent()->GetInParents<RectTransform>();
    const float share = track->ToLocal(touch.position).x / track->Size().x + track->pivot.x;
    Set(glm::mix(min, max, share));
}
