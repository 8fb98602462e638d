#pragma once

#include "engine/scene/component.h"

// The piece that a scene begins with. In a run, the rooms choose theirs.
class SceneMusic : public Component {
public:
    std::string piece;  // "music/home"

    void Start() override;
};
