#pragma once

#include "engine/picture/color.h"
#include "engine/scene/component.h"

#include <glm/vec2.hpp>

#include <optional>

// What the photograph of a room shows.
struct RoomLook {
    std::string theme = "meadow";    // a file below assets/rooms
    std::vector<std::string> cells;  // a text for each row, the farthest first: . floor, ~ water, = a bridge
    bool hasGate = true;

    bool operator==(const RoomLook&) const = default;
};

// The board of a room with its water, bridges, walls and gate, on a table. It is photographed when it appears or
// changes, which takes a moment unless it was foreseen. Whatever stands on it, moves or vanishes is a Figure of its own.
// Cells are 2 units wide and 2.34 deep; the middle of the nearest row lies at its object's place. Without any, there is
// only the table.
class Room : public Component, public RoomLook {
public:
    static constexpr glm::vec2 cellSize{2, 2.34f};

    float gateOpen = 0;                 // 0 to 1: its doors sink into the ground
    std::vector<std::string> pictures;  // that will appear here
    std::optional<RoomLook> next;       // behind the gate: photographed while this one is on the screen
};

namespace Workshop {

constexpr float tableHeight = -0.62f;  // below the board

// A piece of the game that waits beside the board. Only wide windows show it.
struct SparePiece {
    std::string figure;     // "figures/pine@0"
    glm::vec2 place{0, 0};  // x from the board's edge, below 0 to its left, and z from its nearest row
    float size = 1;
};

// How the rooms of a chapter look: a file below assets/rooms.
struct RoomTheme {
    Color cell, otherCell, groove;                  // the floor
    Color shallows, depths, shore, waves;           // of water, or lava
    Color table;                                    // below the board
    std::string frame = "oak";                      // a paint, of the board's edge
    std::string wall = "oak", otherWall = "birch";  // paints of the blocks at the board's far end
    std::string gate = "gate";                      // a figure
    std::string print;                              // a picture on some of the cells
    Color printColor;
    std::vector<SparePiece> spare;
};

}
