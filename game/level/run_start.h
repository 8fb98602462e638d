#pragma once

#include "engine/scene/component.h"

// Starts a run as soon as its scene is there.
class RunStart : public Component {
public:
    int chapter = 1;

    void Start() override;
};
