#pragma once

#include "engine/ui/ui.h"

enum class JoystickAxis { Both, Horizontal, Vertical };

// The stick that steers the hero: a round pad with a knob, on a touch area. It follows the finger and tells where it
// is, seen from the middle of the pad.
class VirtualJoystick : public Component, public TouchHandler {
public:
    Ref<RectTransform> background;  // the pad
    Ref<RectTransform> handle;      // the knob, a child of the pad
    float handleRange = 1;          // how far the knob goes, in radii of the pad
    float deadZone = 0;             // the input starts beyond this share of the radius
    JoystickAxis axisMode = JoystickAxis::Both;
    bool snapHorizontal = false, snapVertical = false;  // to -1, 0 or 1

    Vec2 input{0, 0};  // its length is at most 1
    bool isHeld = false;

    float GetHorizontal() const { return snapHorizontal ? SnapAxis(input.x, JoystickAxis::Horizontal) : input.x; }
    float GetVertical() const { return snapVertical ? SnapAxis(input.y, JoystickAxis::Vertical) : input.y; }
    Vec2 Direction() const { return {GetHorizontal(), GetVertical()}; }
    bool IsShown() const { return background->gameObject.IsActiveSelf(); }

    void Start() override;
    void OnTouchDown(const Touch& touch) override;
    void OnTouchDrag(const Touch& touch) override;
    void OnTouchUp(const Touch& touch) override;

protected:
    // `way` is where the finger is, in radii of the pad.
    virtual void ApplyInput(Vec2 way);
    void PutPadAt(Vec2 canvasPoint);

private:
    float SnapAxis(float value, JoystickAxis axis) const;
};

enum class JoystickMode { Fixed, Floating, Following };

// Its pad shows up where the finger lands, and may follow it when it goes too far.
class FloatingJoystick : public VirtualJoystick {
public:
    JoystickMode joystickMode = JoystickMode::Floating;
    float moveThreshold = 1;  // radii of the pad; beyond it, the pad follows

    void SetMode(JoystickMode mode);

    void Start() override;
    void OnTouchDown(const Touch& touch) override;
    void OnTouchUp(const Touch& touch) override;

protected:
    void ApplyInput(Vec2 way) override;

private:
    Vec2 fixedPosition{0, 0};  // of the pad
};
