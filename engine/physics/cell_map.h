#pragma once

#include "engine/physics/shape.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

// Finds what lies near a place or along a ray, seen from above. The plane is cut into square cells that wrap around:
// what is 32 cells apart shares a list. So nothing can lie outside, and a stray shot costs no more than others.
class CellMap {
public:
    void Fill(const std::vector<Bounds>& areas);
    std::size_t Covered() const { return items.size(); }  // cells, by all areas together

    // Calls visit(index) for every area that may meet this one.
    template <class Visit>
    void Near(const Bounds& area, Visit visit) {
        ++round;
        ForEachCell(area, [&](unsigned cell) {
            for (unsigned i = starts[cell]; i < starts[cell + 1]; ++i)
                if (std::exchange(seen[items[i]], round) != round) visit(items[i]);
        });
    }

    // Calls visit(index) for every area that the ray may meet, roughly in its order, some more than once.
    // The visitor may shorten the ray.
    template <class Visit>
    void Along(const Ray& ray, Visit visit) const {
        // Where each next cell begins, as lengths of the ray.
        const auto next = [](float from, float direction, int cell) {
            return direction == 0 ? noHit : ((cell + (direction > 0)) * cellSize - from) / direction;
        };
        int x = CellOf(ray.from.x), z = CellOf(ray.from.z);
        const int wayX = ray.direction.x > 0 ? 1 : -1, wayZ = ray.direction.z > 0 ? 1 : -1;
        const float stepX = std::abs(cellSize / ray.direction.x), stepZ = std::abs(cellSize / ray.direction.z);
        float nextX = next(ray.from.x, ray.direction.x, x), nextZ = next(ray.from.z, ray.direction.z, z);
        const float farthest = glm::distance(ray.from, middle) + reach;  // nothing lies beyond
        float way = 0;
        for (int count = 0; count < most && way <= std::min(ray.length, farthest); ++count) {
            const unsigned cell = Index(x, z);
            for (unsigned i = starts[cell]; i < starts[cell + 1]; ++i) visit(items[i]);
            if (nextX < nextZ) way = nextX, nextX += stepX, x += wayX;
            else way = nextZ, nextZ += stepZ, z += wayZ;
        }
    }

private:
    static constexpr int side = 32;
    static constexpr float cellSize = 2;
    static constexpr int most = 1000;  // on one way: very far away, numbers no longer grow by the size of a cell

    static int CellOf(float place) { return static_cast<int>(std::floor(std::clamp(place / cellSize, -1e6f, 1e6f))); }
    static unsigned Index(int x, int z) { return (z & (side - 1)) * side + (x & (side - 1)); }
    template <class Visit>
    static void ForEachCell(const Bounds& area, Visit visit) {
        const int left = CellOf(area.min.x), right = std::min(CellOf(area.max.x), left + side - 1);
        const int near = CellOf(area.min.z), far = std::min(CellOf(area.max.z), near + side - 1);
        for (int z = near; z <= far; ++z)
            for (int x = left; x <= right; ++x) visit(Index(x, z));
    }

    std::vector<unsigned> starts;  // of each cell's part of the items
    std::vector<unsigned> items;
    std::vector<unsigned> seen;  // the round in which each area was last visited
    unsigned round = 0;
    Vec3 middle{0, 0, 0};  // of everything, and how far it reaches from there
    float reach = 0;
};
