#pragma once

#include "engine/scene/component.h"

// A pit: whoever falls in is hurt, and the room lets the hero out again.
class FallZone : public Component {
public:
    void OnTriggerEnter(Collider& other) override;
};
