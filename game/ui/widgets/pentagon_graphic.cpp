#include "game/ui/widgets/pentagon_graphic.h"
#include "engine/ui/canvas_painter.h"

#include <glm/geometric.hpp>

static void DrawEdge(CanvasPainter& painter, Placed at, Vec2 from, Vec2 to, float width, Color color) {
    const float length = glm::distance(from, to);
    if (length == 0) return;
    const Plane whole = at.plane;
    const Vec2 right = (to - from) / length, half = Vec2(length + width, width) / 2.0f;
    at.plane = {whole((from + to) / 2.0f), whole.right * right.x + whole.up * right.y,
                whole.up * right.x - whole.right * right.y};
    painter.Draw(at, {-half, half}, {.radius = width, .top = color, .bottom = color});
}

void PentagonGraphic::Paint(CanvasPainter& painter, const Placed& at) const {
    std::vector<Vec2> places;
    for (const Ref<GameObject>& each : corners) places.push_back(transform.ToLocal(each->transform.Position()));
    for (std::size_t i = 0; i < places.size(); ++i)
        painter.DrawTriangle(at, {0, 0}, places[i], places[(i + 1) % places.size()], OpaqueColor());
    if (border <= 0) return;
    for (std::size_t i = 0; i < places.size(); ++i)
        DrawEdge(painter, at, places[i], places[(i + 1) % places.size()], border, borderColor);
}
