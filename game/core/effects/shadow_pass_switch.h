#pragma once

#include "engine/scene/component.h"

// Gives all figures below its object their shadows, or takes them away.
class ShadowPassSwitch : public Component {
public:
    void Enable() { Apply(true); }
    void Disable() { Apply(false); }

private:
    void Apply(bool on);
};
