#include "game/ui/widgets/object_scatter.h"
#include "engine/base/random.h"
#include "engine/picture/picture.h"
#include "engine/scene/prefab.h"
#include "engine/scene/scene.h"

#include <glm/vector_relational.hpp>

void VisibilityFlag::Start() { camera = Scene::Find<Camera>(); }

bool VisibilityFlag::IsVisible() const {
    if (!camera) return false;
    const Vec2 place = camera->ToScreen(transform.Position());
    return glm::all(glm::greaterThan(place, Vec2(0))) && glm::all(glm::lessThan(place, Camera::canvasSize));
}

void ObjectScatter::Start() {
    Random& random = Service<Random>();
    for (int i = 0; i < count; ++i) {
        GameObject& made = Spawn(prefabs.at(i % prefabs.size()), gameObject);
        const float x = random.Range(-50.0f, 50.0f);
        made.transform.SetPosition({x, 0, random.Range(-50.0f, 50.0f)});
        spawned.push_back(made);
    }
}

void ObjectScatter::Refresh() {
    inView = 0;
    for (const auto& each : spawned) inView += each->Get<VisibilityFlag>()->IsVisible();
}
