#pragma once

#include "engine/scene/component.h"

// Warns of a charge: the floor ahead, up to what will stop the monster. Its children are the pieces of that floor.
class WarningLane : public Component {
public:
    void LateUpdate() override;
};
