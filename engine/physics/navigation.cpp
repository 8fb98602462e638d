#include "engine/physics/navigation.h"
#include "engine/base/clock.h"

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include <algorithm>
#include <queue>

static Vec3 Flat(Vec3 way) { return {way.x, 0, way.z}; }

void NavBoard::Lay(const Layout& board) {
    layout = board;
    blocked.assign(board.columns * board.rows, false);
    known.clear();
}

void NavBoard::Block(int column, int row, bool isBlocked) {
    if (column < 0 || column >= layout.columns || row < 0 || row >= layout.rows) return;
    blocked[row * layout.columns + column] = isBlocked;
    known.clear();
}

bool NavBoard::IsFree(Vec3 place) const {
    const float x = (place.x - layout.origin.x) / layout.width + 0.5f,
                z = (place.z - layout.origin.z) / layout.depth + 0.5f;
    return x >= 0 && x < layout.columns && z >= 0 && z < layout.rows && !blocked[int(z) * layout.columns + int(x)];
}

int NavBoard::CellOf(Vec3 place) const {
    const Vec3 way = place - layout.origin;
    const int column = std::clamp<int>(std::round(way.x / layout.width), 0, layout.columns - 1);
    return std::clamp<int>(std::round(way.z / layout.depth), 0, layout.rows - 1) * layout.columns + column;
}

Vec3 NavBoard::MiddleOf(int cell) const {
    return layout.origin + Vec3(cell % layout.columns * layout.width, 0, cell / layout.columns * layout.depth);
}

template <class Visit>
void NavBoard::ForEachNeighbour(int cell, Visit visit) const {
    const int column = cell % layout.columns, row = cell / layout.columns;
    for (int z = std::max(row - 1, 0); z <= std::min(row + 1, layout.rows - 1); ++z)
        for (int x = std::max(column - 1, 0); x <= std::min(column + 1, layout.columns - 1); ++x) {
            const int next = z * layout.columns + x;
            const bool cutsCorner = blocked[row * layout.columns + x] || blocked[z * layout.columns + column];
            if (next == cell || (x != column && z != row && cutsCorner)) continue;
            visit(next, glm::length(Vec3((x - column) * layout.width, 0, (z - row) * layout.depth)));
        }
}

const NavBoard::Distances& NavBoard::DistancesTo(int goal) {
    if (known.size() > 200) known.clear();
    Distances& distances = known[goal];
    if (!distances.empty()) return distances;

    constexpr float throughBlocked = 1000;  // so far that only those go there who have no other way
    distances.assign(blocked.size(), std::numeric_limits<float>::max());
    using Entry = std::pair<float, int>;
    std::priority_queue<Entry, std::vector<Entry>, std::greater<>> open;
    open.push({distances[goal] = 0, goal});
    while (!open.empty()) {
        const auto [distance, cell] = open.top();
        open.pop();
        if (distance > distances[cell]) continue;
        ForEachNeighbour(cell, [&](int next, float way) {
            const float total = distance + way * (blocked[next] || blocked[cell] ? throughBlocked : 1);
            if (total < distances[next]) open.push({distances[next] = total, next});
        });
    }
    return distances;
}

// Whether something that wide can walk there without turning.
bool NavBoard::IsClear(Vec3 from, Vec3 to, float radius) const {
    const Vec3 way = Flat(to - from);
    const float length = glm::length(way);
    if (length == 0) return true;
    constexpr float step = 0.25f;
    const Vec3 ahead = way * (step / length), side = Vec3(way.z, 0, -way.x) * (radius / length);
    for (const Vec3 edge : {side, -side}) {
        Vec3 place = from + edge;
        for (float gone = 0; gone < length; gone += step, place += ahead)
            if (!IsFree(place)) return false;
        if (!IsFree(to + edge)) return false;
    }
    return true;
}

Vec3 NavBoard::NextCorner(Vec3 from, Vec3 to, float radius) {
    radius = std::min(radius, std::min(layout.width, layout.depth) * 0.4f);  // all fit through one free cell
    if (blocked.empty() || IsClear(from, to, radius)) return to;
    const Distances& distances = DistancesTo(CellOf(to));
    Vec3 corner = from;
    for (int cell = CellOf(from), steps = 0;; ++steps) {
        int next = cell;
        ForEachNeighbour(cell, [&](int each, float) {
            if (distances[each] < distances[next]) next = each;
        });
        if (next == cell) return steps ? corner : to;
        if (steps && !IsClear(from, MiddleOf(next), radius)) return corner;
        corner = MiddleOf(cell = next);
    }
}

// Once in a step, since everybody looks at everybody.
void NavBoard::FindPlaces() {
    if (std::exchange(placesAt, Service<Clock>().beat) == Service<Clock>().beat) return;
    for (NavAgent* each : agents) each->place = each->transform.Position();
}

void NavAgent::OnEnable() {
    Service<NavBoard>().agents.push_back(this);
    place = transform.Position();
}

void NavAgent::OnDisable() {
    std::erase(Service<NavBoard>().agents, this);
    velocity = {0, 0, 0};
}

void NavAgent::SetDestination(Vec3 place) {
    destination = place;
    hasDestination = true;
}

void NavAgent::Warp(Vec3 place) {
    transform.SetPosition(place);
    velocity = {0, 0, 0};
    hasDestination = false;
}

void NavAgent::FixedUpdate() {
    NavBoard& board = Service<NavBoard>();
    board.FindPlaces();
    place = transform.Position();
    velocity = MoveTowards(velocity, WantedVelocity(), acceleration * DeltaTime());
    const Vec3 step = PastOthers(velocity * DeltaTime());
    if (step == Vec3(0)) return;
    // Along an obstacle it slides; from within one it may go anywhere.
    for (const Vec3 way : {step, Vec3(step.x, 0, 0), Vec3(0, 0, step.z)})
        if (board.IsFree(place + way) || !board.IsFree(place)) {
            transform.SetPosition(place += way);
            break;
        }
    Turn();
}

Vec3 NavAgent::WantedVelocity() {
    if (isStopped || !hasDestination) return {0, 0, 0};
    const Vec3 corner = Service<NavBoard>().NextCorner(place, destination, radius);
    const float left = glm::length(Flat(destination - place)) - stoppingDistance;
    const Vec3 way = Flat(corner - place);
    if (left <= 0 || way == Vec3(0) || (corner == destination && IsHeldUp(left))) return {0, 0, 0};
    return glm::normalize(way) * std::min({speed, left / DeltaTime(), std::sqrt(2 * acceleration * left)});
}

// Whoever stands in a crowd round the destination and gets no nearer rests a while before the next attempt.
bool NavAgent::IsHeldUp(float left) {
    constexpr float attempt = 0.5f, rest = 1.5f;
    const bool movedAway = left > nearest + 1;
    if (left < nearest - speed * attempt / 10 || movedAway || heldUp > attempt + rest) nearest = left, heldUp = 0;
    else heldUp += DeltaTime();
    return heldUp > attempt;
}

// Agents pass others on their right and leave those whom they touch. Those who stand make no room for those who walk.
Vec3 NavAgent::PastOthers(Vec3 step) const {
    constexpr float margin = 0.1f;
    const bool stands = velocity == Vec3(0);
    for (const NavAgent* each : Service<NavBoard>().agents) {
        if (each == this) continue;
        Vec3 away = Flat(place + step - each->place);
        const float near = radius + each->radius;
        if (glm::dot(away, away) > (near + margin) * (near + margin)) continue;
        const float distance = glm::length(away), gap = distance - near;
        away = distance > 0 ? away / distance : Vec3(gameObject.id < each->gameObject.id ? 1 : -1, 0, 0);
        if (const float nearing = -glm::dot(step - each->velocity * DeltaTime(), away); !stands && nearing > 0) {
            const Vec3 right{-away.z, 0, away.x};
            step += away * nearing + right * (glm::dot(step, right) < -0.5f * nearing ? -nearing : nearing);
        }
        const bool otherStands = each->velocity == Vec3(0);
        if (gap < 0) step -= away * gap * (stands == otherStands ? 0.5f : stands ? 0.0f : 1.0f);
    }
    return step;
}

void NavAgent::Turn() {
    if (velocity == Vec3(0)) return;
    const Vec3 ahead = transform.Rotation() * Vec3(0, 0, 1);
    const float angle = std::atan2(ahead.z * velocity.x - ahead.x * velocity.z, glm::dot(ahead, velocity));
    const float most = turnSpeed * DeltaTime();
    transform.Rotate({0, std::clamp(glm::degrees(angle), -most, most), 0});
}
