#include "engine/physics/cell_map.h"

#include <numeric>

void CellMap::Fill(const std::vector<Bounds>& areas) {
    // Counts the items of each cell, then turns the counts into the ends of their parts, and fills these backwards.
    starts.assign(side * side + 1, 0);
    Bounds all{Vec3(noHit), Vec3(-noHit)};
    for (const Bounds& area : areas) {
        ForEachCell(area, [&](unsigned cell) { ++starts[cell]; });
        all = {glm::min(all.min, area.min), glm::max(all.max, area.max)};
    }
    std::partial_sum(starts.begin(), starts.end(), starts.begin());
    items.resize(starts.back());
    for (unsigned i = areas.size(); i-- > 0;) ForEachCell(areas[i], [&](unsigned cell) { items[--starts[cell]] = i; });

    seen.assign(areas.size(), round);
    middle = areas.empty() ? Vec3(0) : (all.min + all.max) * 0.5f;
    reach = areas.empty() ? 0 : glm::distance(all.min, all.max) / 2;
}
