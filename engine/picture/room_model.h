#pragma once

#include "engine/picture/recipe.h"
#include "engine/picture/room.h"

namespace Workshop {

// What a room is built of, in world units; the middle of its nearest row lies at z = 0.
struct RoomModel {
    RoomModel(const RoomLook& look, const RoomTheme& theme, const Recipes& recipes);

    glm::vec2 Corner() const { return {-halfWidth, near}; }  // of the board: x and z
    bool IsWater(int column, int row) const;                 // row 0 is the nearest

    int columns, rows;
    float halfWidth, near, far;
    Mesh solid;  // casts shadows
    Mesh floor, table;

private:
    void AddFrame(const Paint& paint);
    void AddWall(const Paint& paint, const Paint& other, bool hasGate);
    void AddBridges(const Recipes& recipes);
    void AddBridge(glm::ivec2 low, glm::ivec2 high, const Recipes& recipes);
    void AddBlock(const Paint& paint, glm::vec3 at, glm::vec3 size, float bevel = 0.14f);
    char CellAt(int column, int row) const;

    std::vector<std::string> cells;
    int blocks = 0;
};

}
