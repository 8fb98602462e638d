#include "game/run/board_builder.h"
#include "engine/base/random.h"
#include "game/run/game_root.h"
#include "game/run/ground_probe.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <limits>

BoardBuilder& BoardBuilder::get_Instance() { return *GameRoot::get_Instance().levelObject; }

Cell BoardBuilder::WorldToCell(Vec3 point) {
    const auto whole = [](float cells) { return static_cast<int>(std::floor(cells)); };
    return {whole((point.z + 1) / cellDepth), whole((point.x + 11) / cellSize)};
}

std::optional<Cell> BoardBuilder::CellAt(Vec3 point) const {
    const Cell cell = WorldToCell(point);
    const bool isOnBoard = cell.row >= 0 && cell.row < rows && cell.column >= 0 && cell.column < columns;
    return isOnBoard ? std::optional(cell) : std::nullopt;
}

Vec3 BoardBuilder::CellToWorld(Cell cell) { return {cellSize * (cell.column - columns / 2), 0, cellDepth * cell.row}; }

bool BoardBuilder::IsBlockedAt(Cell cell) { return GroundProbe::GroundKind(CellToWorld(cell)) != Ground::Free; }

bool BoardBuilder::HasTrap(Cell cell) const { return traps.Find({map.at(rows - 1 - cell.row).at(cell.column)}); }

std::vector<Cell> BoardBuilder::CellsInRange(Cell centre, int range) const {
    std::vector<Cell> cells;
    for (int row = std::max(centre.row - range, 0); row <= std::min(centre.row + range, rows - 1); ++row)
        for (int column = std::max(centre.column - range, 0); column <= std::min(centre.column + range, columns - 1);
             ++column)
            if (const Cell cell{row, column}; cell != centre && !IsBlockedAt(cell)) cells.push_back(cell);
    return cells;
}

Vec3 BoardBuilder::FirmGroundBy(Vec3 point) const {
    Vec3 nearest = point;
    float distance = std::numeric_limits<float>::max();
    for (const Cell cell : FreeCells()) {
        const Vec3 place = CellToWorld(cell);
        if (HasTrap(cell) || glm::distance(place, point) >= distance) continue;
        distance = glm::distance(place, point);
        nearest = place;
    }
    return nearest;
}

Cell BoardBuilder::RandomFreeCell() const { return Service<Random>().Pick(FreeCells()); }

Vec3 BoardBuilder::EdgePosition(int side) const {
    const bool isFar = side <= 2, isRight = side % 2 == 0;
    return {isRight ? 10 : -9, 0, isFar ? CellToWorld({rows - 1, 0}).z : cellDepth / 2};
}
