#pragma once

#include "engine/scene/component.h"

// A pit: whoever falls in is hurt, and finds himself on firm ground again.
class FallZone : public Component {
public:
    void OnTriggerEnter(Collider& other) override;

private:
    void SwallowHero();
};
