#include "game/core/effects/shadow_pass_switch.h"
#include "engine/picture/picture.h"

void ShadowPassSwitch::Apply(bool on) {
    for (const auto& each : gameObject.GetAllInChildren<Figure>()) each->shadow = on;
}
