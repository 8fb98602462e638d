#pragma once

#include "engine/base/random.h"
#include "engine/scene/component.h"

#include <optional>

class Line;

// Makes the Line beside it a bolt between two points, with other jags in every frame. It follows both objects, and goes
// on striking where the second one was last.
class LightningLine : public Component {
public:
    float minDisplacement = 1, maxDisplacement = 15;  // units from the straight way: of the last jags, of the first
    Ref<GameObject> startObject, endObject;
    std::optional<Vec3> startPoint;  // without a start object; without either, the bolt comes from below its end
    float height = 0;                // of both ends above their objects

    void Clear();

    void Awake() override;
    void Update() override;
    void OnDisable() override { Clear(); }

private:
    void Subdivide(Vec3 from, Vec3 to, float displacement);

    Ref<Line> line;
    std::optional<Vec3> lastEndPoint;
    Random random{1};  // leaves the game's chance alone
};
