#include "engine/picture/room_model.h"
#include "engine/picture/surface.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include <cmath>

namespace Workshop {

using glm::vec2;
using glm::vec3;

// Leans back about a line at this z, as figures do about their foot.
static void LeanBack(Mesh& mesh, std::size_t first, float z) {
    for (std::size_t i = first; i < mesh.vertices.size(); ++i) {
        vec3& position = mesh.vertices[i].position;
        position = LeanBack(position - vec3(0, 0, z)) + vec3(0, 0, z);
    }
}

static Mesh Plane(vec2 low, vec2 high, float height, const Paint& paint) {
    Mesh mesh;
    for (const vec2 at : {low, vec2(high.x, low.y), vec2(low.x, high.y), high})
        mesh.vertices.push_back(
            {{at.x, height, at.y}, {0, 1, 0}, paint.color, static_cast<float>(paint.finish), vec3(0)});
    mesh.corners = {0, 1, 2, 2, 1, 3};
    return mesh;
}

RoomModel::RoomModel(const RoomLook& look, const RoomTheme& theme, const Recipes& recipes) : cells(look.cells) {
    rows = std::max(static_cast<int>(cells.size()), 1);
    columns = 1;
    for (const std::string& row : cells) columns = std::max(columns, static_cast<int>(row.size()));
    halfWidth = static_cast<float>(columns) * Room::cellSize.x / 2;
    near = -Room::cellSize.y / 2;
    far = near + static_cast<float>(rows) * Room::cellSize.y;

    const vec2 beyond(400, 60);  // the board, so far that no window shows where the table ends
    table = Plane({-beyond.x, near - beyond.y}, {beyond.x, far + beyond.y}, tableHeight,
                  {ToLinear(theme.table), Finish::Table});
    if (cells.empty()) return;
    floor = Plane({-halfWidth, near}, {halfWidth, far}, 0, {vec3(1), Finish::Floor});
    AddFrame(recipes.FindPaint(theme.frame));
    AddBridges(recipes);

    const std::size_t first = solid.vertices.size();
    AddWall(recipes.FindPaint(theme.wall), recipes.FindPaint(theme.otherWall), look.hasGate);
    if (look.hasGate) {
        Mesh gate = recipes.Build(theme.gate, "").mesh;
        for (Vertex& vertex : gate.vertices) vertex.position.z += far;
        solid.Add(gate);
    }
    LeanBack(solid, first, far);
}

char RoomModel::CellAt(int column, int row) const {
    const int line = rows - 1 - row;
    if (row < 0 || line < 0 || column < 0 || line >= static_cast<int>(cells.size())) return ' ';
    const std::string& text = cells[static_cast<std::size_t>(line)];
    return column < static_cast<int>(text.size()) ? text[static_cast<std::size_t>(column)] : ' ';
}

bool RoomModel::IsWater(int column, int row) const {
    const char cell = CellAt(column, row);
    return cell == '~' || cell == '=';
}

void RoomModel::AddBlock(const Paint& paint, vec3 at, vec3 size, float bevel) {
    Mesh::Look look;
    look.place.at = at;
    look.grain = glm::fract(vec3(0.37f, 0.61f, 0.83f) * static_cast<float>(++blocks)) * 30.0f;
    solid.AddBox(paint, size, bevel, look);
}

void RoomModel::AddFrame(const Paint& paint) {
    const auto share = [](float low, float high, int part, int parts) {  // the middle and length of a part
        const float length = (high - low) / static_cast<float>(parts);
        return vec2(low + length * (static_cast<float>(part) + 0.5f), length - 0.01f);
    };
    const int sideParts = std::max(3, rows / 3), nearParts = std::max(2, columns / 2);
    for (const float side : {-1.0f, 1.0f})
        for (int i = 0; i < sideParts; ++i) {
            const vec2 part = share(near - 0.7f, far + 1.2f, i, sideParts);
            AddBlock(paint, {side * (halfWidth + 0.38f), -0.05f, part.x}, {0.76f, 1.3f, part.y});
        }
    for (int i = 0; i < nearParts; ++i) {
        const vec2 part = share(-halfWidth, halfWidth, i, nearParts);
        AddBlock(paint, {part.x, -0.1f, near - 0.36f}, {part.y, 1, 0.72f});
    }
}

void RoomModel::AddWall(const Paint& paint, const Paint& other, bool hasGate) {
    for (int column = 0; column < columns; ++column) {
        const int fromMiddle = column - columns / 2;
        if (hasGate && std::abs(fromMiddle) <= 1) continue;
        const bool isLow = fromMiddle % 2 != 0;
        const float height = isLow ? 1.45f : 1.9f;
        const float x = (static_cast<float>(column) + 0.5f) * Room::cellSize.x - halfWidth;
        AddBlock(isLow ? other : paint, {x, height / 2 - 0.3f, far + 0.62f}, {1.95f, height + 0.6f, 1.2f});
    }
}

// A bridge is a rectangle of its cells.
void RoomModel::AddBridges(const Recipes& recipes) {
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const auto isBridge = [&](int x, int y) { return CellAt(x, y) == '='; };
            if (!isBridge(column, row) || isBridge(column - 1, row) || isBridge(column, row - 1)) continue;
            glm::ivec2 high(column + 1, row + 1);
            while (isBridge(high.x, row)) ++high.x;
            while (isBridge(column, high.y)) ++high.y;
            AddBridge({column, row}, high, recipes);
        }
}

void RoomModel::AddBridge(glm::ivec2 low, glm::ivec2 high, const Recipes& recipes) {
    // A bridge leads to where there is no water, and reaches a little onto the land. `along` is its way, `across` its width.
    const bool leadsAway = !IsWater(low.x, low.y - 1) || !IsWater(low.x, high.y);
    const int along = leadsAway ? 1 : 0, across = 1 - along;
    vec2 from = Corner() + vec2(low) * Room::cellSize, to = Corner() + vec2(high) * Room::cellSize;
    from[along] -= 0.35f;
    to[along] += 0.35f;

    const float length = to[along] - from[along], width = to[across] - from[across];
    const int planks = static_cast<int>(length / 0.54f);
    const auto place = [&](float way, float side, float height) {
        vec2 at;
        at[along] = from[along] + way;
        at[across] = from[across] + side;
        return vec3(at.x, height, at.y);
    };
    for (int i = 0; i < planks; ++i) {
        const float plank = length / static_cast<float>(planks);
        const float uneven = 0.2f * std::abs(std::sin(static_cast<float>(i) * 2.3f));
        vec3 size(0, 0.16f, 0);
        size[along * 2] = plank - 0.03f;
        size[across * 2] = width - 0.4f + uneven;
        AddBlock(recipes.FindPaint(i % 3 == 1 ? "drift" : "plank"),
                 place((static_cast<float>(i) + 0.5f) * plank, width / 2, 0.06f), size, 0.05f);
    }
    const Mesh post = recipes.Build("bridge_post", "").mesh;
    for (const float way : {0.2f, length - 0.2f})
        for (const float side : {0.1f, width - 0.1f}) {
            const vec3 at = place(way, side, 0);
            const std::size_t first = solid.vertices.size();
            solid.Add(post);
            for (std::size_t i = first; i < solid.vertices.size(); ++i) solid.vertices[i].position += at;
            LeanBack(solid, first, at.z);
        }
}

}
