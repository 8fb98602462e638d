#include "game/ui/virtual_joystick.h"

#include <glm/geometric.hpp>

void VirtualJoystick::Start() {
    if (!gameObject.GetInParents<Canvas>()) throw std::logic_error("a joystick needs a canvas");
}

void VirtualJoystick::OnTouchDrag(const Touch& touch) {
    const Vec2 radius = background->Size() / 2.0f;
    Vec2 way = background->ToLocal(touch.position) / radius;
    if (axisMode == JoystickAxis::Horizontal) way.y = 0;
    if (axisMode == JoystickAxis::Vertical) way.x = 0;
    ApplyInput(way);
    handle->SetAnchoredPosition(input * radius * std::abs(handleRange));
}

void VirtualJoystick::ApplyInput(Vec2 way) {
    const float length = glm::length(way);
    if (length <= std::abs(deadZone)) input = {0, 0};
    else input = length > 1 ? way / length : way;
}

void VirtualJoystick::OnTouchDown(const Touch& touch) {
    isHeld = true;
    OnTouchDrag(touch);
}

void VirtualJoystick::OnTouchUp(const Touch&) {
    isHeld = false;
    input = {0, 0};
    handle->SetAnchoredPosition({0, 0});
}

// With both axes it knows eight directions.
float VirtualJoystick::SnapAxis(float value, JoystickAxis axis) const {
    if (value == 0) return 0;
    const float sign = value > 0 ? 1 : -1;
    if (axisMode != JoystickAxis::Both) return sign;
    const float fromUp = glm::degrees(std::atan2(std::abs(input.x), input.y));  // 0 to 180
    const bool isStraight =
        axis == JoystickAxis::Horizontal ? fromUp < 22.5f || fromUp > 157.5f : fromUp > 67.5f && fromUp < 112.5f;
    return isStraight ? 0 : sign;
}

void VirtualJoystick::PutPadAt(Vec2 canvasPoint) {
    const Vec2 middle = background->ToLocal(canvasPoint);
    background->SetAnchoredPosition(background->AnchoredPosition() + middle);
}

void FloatingJoystick::Start() {
    VirtualJoystick::Start();
    fixedPosition = background->AnchoredPosition();
    SetMode(joystickMode);
}

void FloatingJoystick::SetMode(JoystickMode mode) {
    joystickMode = mode;
    if (mode == JoystickMode::Fixed) background->SetAnchoredPosition(fixedPosition);
    background->gameObject.SetActive(mode == JoystickMode::Fixed);
}

void FloatingJoystick::OnTouchDown(const Touch& touch) {
    if (joystickMode != JoystickMode::Fixed) {
        background->gameObject.SetActive(true);
        PutPadAt(touch.position);
    }
    VirtualJoystick::OnTouchDown(touch);
}

void FloatingJoystick::OnTouchUp(const Touch& touch) {
    background->gameObject.SetActive(joystickMode == JoystickMode::Fixed);
    VirtualJoystick::OnTouchUp(touch);
}

void FloatingJoystick::ApplyInput(Vec2 way) {
    const float length = glm::length(way), excess = length - std::abs(moveThreshold);
    if (joystickMode == JoystickMode::Following && excess > 0)
        background->SetAnchoredPosition(background->AnchoredPosition() +
                                        way / length * excess * background->Size() / 2.0f);
    VirtualJoystick::ApplyInput(way);
}
