#include "engine/picture/picture.h"
#include "engine/picture/surface.h"
#include "engine/scene/scene.h"

#include <glm/geometric.hpp>

static const Vec3 up{0, Workshop::sightline.x, Workshop::sightline.y};

Camera& Camera::Main() { return *Scene::Find<Camera>(); }

glm::vec2 Camera::ToScreen(Vec3 world) const {
    const Vec3 seen = world - transform.Position();
    return canvasSize / 2.0f + glm::vec2(seen.x, glm::dot(seen, up)) * CanvasUnits();
}

Vec3 Camera::ToGround(glm::vec2 screen) const {
    const Vec3 from = transform.Position();
    const glm::vec2 seen = (screen - canvasSize / 2.0f) / CanvasUnits();
    return {from.x + seen.x, 0, (seen.y + glm::dot(from, up)) / up.z};
}
