/*
 * Turns a joystick's reading into a push on a body in each physics step, and lets a settings panel
 * show and change how that joystick reads.
 */
#include "game/ui/joystick_tools.h"
#include "engine/base/clock.h"

#include <fmt/format.h>

void JoystickBodyMover::FixedUpdate() {
    body->velocity += Vec3(joystick->GetHorizontal(), 0, joystick->GetVertical()) * speed * DeltaTime();
}

void JoystickSettingsPanel::SetAxisMode(JoystickAxis mode) {
    joystick->axisMode = mode;
    axisIcon->sprite = axisIcons.at(static_cast<std::size_t>(mode));
}

void JoystickSettingsPanel::Update() {
    const Vec2 direction = joystick->Direction();
    readout->text = fmt::format("Direction {:.2f} {:.2f}", direction.x, direction.y);
}
