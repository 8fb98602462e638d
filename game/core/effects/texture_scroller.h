#pragma once

#include "engine/scene/component.h"

// Lets the picture along the Line beside it flow: a beam.
class TextureScroller : public Component {
public:
    float speed = 0.1f;  // pictures a second

    void Update() override;
};
