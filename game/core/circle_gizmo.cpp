#include "game/core/circle_gizmo.h"

#include <glm/gtc/constants.hpp>

std::vector<Vec3> CircleGizmo::Points(int segments, float centerX, float centerY, float radius) {
    std::vector<Vec3> points;
    for (int i = 0; i < segments; ++i) {
        const float angle = glm::two_pi<float>() * i / segments;
        points.emplace_back(centerX + radius * std::cos(angle), centerY + radius * std::sin(angle), 0);
    }
    return points;
}

void CircleGizmo::Update() {
    const auto line = gameObject.Get<Line>();
    line->loop = true;
    line->points = Points(segments, centerX, centerY, radius);
}
