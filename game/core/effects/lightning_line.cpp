#include "game/core/effects/lightning_line.h"
#include "engine/base/clock.h"
#include "engine/picture/picture.h"

void LightningLine::Awake() { line = gameObject.Get<Line>(); }

void LightningLine::Clear() {
    line->points.clear();
    startObject = endObject = nullptr;
    startPoint.reset();
    lastEndPoint.reset();
}

void LightningLine::Update() {
    if (Service<Clock>().isPaused) return;
    const Vec3 up(0, height, 0);
    if (endObject) lastEndPoint = endObject->transform.Position() + up;
    line->points.clear();
    if (!lastEndPoint) return;
    Vec3 start{lastEndPoint->x, height, lastEndPoint->z};
    if (startObject) start = startObject->transform.Position() + up;
    else if (startPoint) start = *startPoint + up;
    Subdivide(*lastEndPoint, start, maxDisplacement);
    line->points.push_back(start);
}

void LightningLine::Subdivide(Vec3 from, Vec3 to, float displacement) {
    if (displacement < minDisplacement) return line->points.push_back(from);
    const auto jag = [&] { return random.Range(-0.5f, 0.5f) * displacement; };
    Vec3 middle = (from + to) / 2.0f;
    for (int axis = 0; axis < 3; ++axis) middle[axis] += jag();
    Subdivide(from, middle, displacement / 2);
    Subdivide(middle, to, displacement / 2);
}
