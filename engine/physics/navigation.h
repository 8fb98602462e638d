#pragma once

#include "engine/base/services.h"
#include "engine/scene/component.h"

#include <unordered_map>

class NavAgent;

// The cells of the board, and the ways across them. Whoever builds a room lays the board and blocks what obstacles
// cover; cells may be blocked and freed at any time, and all agents take the new way at once. Where no board was laid
// they walk straight.
class NavBoard {
public:
    struct Layout {
        Vec3 origin{0, 0, 0};  // the middle of the first cell
        float width = 1;       // of a cell, in x
        float depth = 1.17f;   // in z
        int columns = 0;
        int rows = 0;
    };
    void Lay(const Layout& board);  // with all cells free
    void Block(int column, int row, bool blocked = true);
    bool IsFree(Vec3 place) const;  // on the board, and not blocked

    // Where to walk next, in a straight line, to get from here to there. If no way leads there, it gets as near as it can.
    Vec3 NextCorner(Vec3 from, Vec3 to, float radius);

private:
    friend class NavAgent;
    using Distances = std::vector<float>;  // from each cell to a certain one

    int CellOf(Vec3 place) const;  // the nearest one
    Vec3 MiddleOf(int cell) const;
    bool IsClear(Vec3 from, Vec3 to, float radius) const;
    const Distances& DistancesTo(int cell);
    void FindPlaces();
    template <class Visit>
    void ForEachNeighbour(int cell, Visit visit) const;

    Layout layout;
    std::vector<bool> blocked;
    std::unordered_map<int, Distances> known;  // by the cell they lead to: all who chase the hero share one
    std::vector<NavAgent*> agents;
    unsigned placesAt = 0;  // the beat of the clock when their places were found
};

// Walks its object over the board to its destination, round blocked cells and past other agents. It keeps its height.
class NavAgent : public Component {
public:
    float speed = 3.5f;          // units per second
    float turnSpeed = 120;       // degrees per second; it turns to where it walks
    float acceleration = 8;      // units per second, in a second
    float stoppingDistance = 0;  // from the destination
    float radius = 0.5f;
    bool isStopped = false;  // stands, but keeps its destination

    void SetDestination(Vec3 place);
    void Warp(Vec3 place);  // stands there at once, without a destination

    void OnEnable() override;
    void FixedUpdate() override;
    void OnDisable() override;

private:
    friend class NavBoard;
    Vec3 WantedVelocity();
    bool IsHeldUp(float left);
    Vec3 PastOthers(Vec3 wanted) const;
    void Turn();

    Vec3 place{0, 0, 0};  // as the others know it
    Vec3 destination{0, 0, 0};
    bool hasDestination = false;
    Vec3 velocity{0, 0, 0};
    float nearest = 0;  // to the destination
    float heldUp = 0;   // seconds since then
};
