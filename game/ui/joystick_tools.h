#pragma once

#include "engine/physics/physics.h"
#include "game/ui/virtual_joystick.h"

// To try out joysticks; see assets/scenes/joystick.json.

// The joystick pushes a body.
class JoystickBodyMover : public Component {
public:
    Ref<VirtualJoystick> joystick;
    Ref<Rigidbody> body;
    float speed = 1;  // units a second that it gains in each second

    void FixedUpdate() override;
};

// Controls for all that a joystick can be set to.
class JoystickSettingsPanel : public Component {
public:
    Ref<FloatingJoystick> joystick;
    Ref<Text> readout;
    Ref<Image> axisIcon;
    std::vector<std::string> axisIcons;  // by JoystickAxis

    void SetPlacementMode(JoystickMode mode) { joystick->SetMode(mode); }
    void SetAxisMode(JoystickAxis mode);
    void SetSnapHorizontal(bool on) { joystick->snapHorizontal = on; }
    void SetSnapVertical(bool on) { joystick->snapVertical = on; }

    void Update() override;
};
