#pragma once

#include "engine/base/ordered_map.h"
#include "engine/scene/component.h"

#include <optional>

// A square of the floor. Rows run away from the viewer, columns to the right.
struct Cell {
    int row = 0;
    int column = 0;

    bool operator==(const Cell&) const = default;
};

struct RoomConfig;
struct RoomLook;

// The floor of a room: `rows` x 11 cells of 2 x 2.34 units; the middle column lies at x = 0, the first row at z = 0.
// Combat asks it for cells and places. Building the room from its map is written in game/level.
class BoardBuilder : public Component {
public:
    static constexpr int columns = 11;
    static constexpr float cellSize = 2;
    static constexpr float cellDepth = 2.34f;  // drawn out away from the viewer

    // From the room's prefab. The map has a text for each row, the farthest first: . floor, ~ water, = bridge, digits
    // where monsters may start, letters for obstacles and traps.
    std::vector<std::string> map;
    std::vector<std::string> layouts;                      // the digits of each, in the order of the room's monsters
    using Figures = OrderedMap<std::string, std::string>;  // by their letters
    Figures obstacles;
    OrderedMap<std::string, Figures> themeObstacles;      // in their place, where the room has this theme
    OrderedMap<std::string, std::string> traps;           // prefabs, by their letters
    OrderedMap<std::string, std::string> ambientEffects;  // prefabs, by theme: what is in the air

    bool monstersStandStill = false;  // for developers

    // Makes the prefab the room that the table and its chapter want, and tells how it looks.
    const RoomLook& Adapt(const RoomConfig& room, int chapter);
    std::vector<std::string> Ground() const;  // the map without what stands there, as Room::cells wants it

    int rows = 17;
    std::vector<std::vector<Vec3>> spawnPointSets;  // by layout - 1
    std::vector<Vec3> trapPlaces;                   // where traps lie, or start

    static BoardBuilder& get_Instance();  // that of the current room

    static Cell WorldToCell(Vec3 point);                                        // perhaps off the board
    std::optional<Cell> CellAt(Vec3 point) const;                               // none off the board
    static Vec3 CellToWorld(Cell cell);                                         // its centre
    static bool IsBlockedAt(Cell cell);                                         // by an obstacle or water
    bool HasTrap(Cell cell) const;                                              // where it starts
    std::vector<Cell> CellsInRange(Cell centre, int range) const;               // free ones, without the centre
    Vec3 FirmGroundBy(Vec3 point) const;                                        // the nearest free cell without a trap
    std::vector<Cell> FreeCells() const { return CellsInRange({0, 0}, rows); }  // never the first one
    Cell RandomFreeCell() const;

    Vec3 EdgePosition(int side) const;  // the corners: 1 far left, 2 far right, 3 near left, 4 near right
    Vec3 CenterPosition() const { return CellToWorld({rows / 2, columns / 2}); }
    Vec3 RowPosition(int fromTheEnd) const { return CellToWorld({rows - fromTheEnd, columns / 2}); }

    void Setup(const RoomConfig& room, bool newEntry);  // builds it; false: it is cleared already
    void Update() override;                             // notices that nobody is left to fight
    void OpenExit();
    void FreeCellAt(GameObject& obstacle);  // breaks it

private:
    void CheckMap();
    void CheckWay() const;
    void BuildWalls();
    void BuildCells();
    void BuildTraps();
    void ReadSpawnPoints();
    void PlaceLevelObjects(const RoomConfig& room);
    void ShowFloorSign();

    Ref<GameObject> door;
};
