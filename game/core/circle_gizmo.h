#pragma once

#include "engine/picture/picture.h"

// Shows a circle where a developer wants to see one, upright in the world. Its object has the Line that draws it.
class CircleGizmo : public Component {
public:
    int segments = 32;
    float radius = 1;
    float centerX = 0, centerY = 0;

    static std::vector<Vec3> Points(int segments, float centerX, float centerY, float radius);

    void Update() override;
};
