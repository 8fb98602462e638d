#include "engine/picture/mesh.h"

#include <glm/common.hpp>
#include <glm/exponential.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>
#include <glm/gtc/quaternion.hpp>

#include <algorithm>
#include <cmath>

namespace Workshop {

using glm::vec2;
using glm::vec3;

vec3 ToLinear(Color color) {
    const vec3 shown = vec3(color.red, color.green, color.blue) / 255.0f;
    return glm::mix(glm::pow((shown + 0.055f) / 1.055f, vec3(2.4f)), shown / 12.92f,
                    glm::lessThanEqual(shown, vec3(0.04045f)));
}

glm::mat3 Placement::Rotation() const {
    const vec3 angles = glm::radians(turn);
    return glm::mat3_cast(glm::angleAxis(angles.y, vec3(0, 1, 0)) * glm::angleAxis(angles.x, vec3(1, 0, 0)) *
                          glm::angleAxis(angles.z, vec3(0, 0, 1)));
}

void Mesh::Add(const Mesh& other) {
    const auto first = static_cast<std::uint32_t>(vertices.size());
    vertices.insert(vertices.end(), other.vertices.begin(), other.vertices.end());
    for (const std::uint32_t corner : other.corners) corners.push_back(first + corner);
}

// `make` gives the vertex at a row and column, as the shape sees it.
template <class Make>
void Mesh::AddGrid(int rows, int columns, const Look& look, const Make& make) {
    const auto first = static_cast<std::uint32_t>(vertices.size());
    const auto width = static_cast<std::uint32_t>(columns) + 1;
    const glm::mat3 rotation = look.place.Rotation();
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            Vertex vertex = make(row, column);
            vertex.grain += look.grain;
            vertex.position = rotation * (vertex.position * look.scale) + look.place.at;
            vertex.normal = glm::normalize(rotation * (vertex.normal / look.scale));
            vertices.push_back(vertex);
        }
    for (std::uint32_t row = 0; row < static_cast<std::uint32_t>(rows); ++row)
        for (std::uint32_t column = 0; column + 1 < width; ++column) {
            const std::uint32_t here = first + row * width + column, above = here + width;
            corners.insert(corners.end(), {here, here + 1, above, above, here + 1, above + 1});
        }
}

static Vertex Painted(const Paint& paint, vec3 position, vec3 normal, vec3 grain) {
    return {position, normal, paint.color, static_cast<float>(paint.finish), grain};
}

namespace {
struct Ring {  // of a turned shape
    vec2 at, normal;
    Paint paint;
};
}

// A smooth curve through the points from `first` to `last`, both sharp.
static std::vector<Ring> Smooth(const std::vector<Mesh::ProfilePoint>& points, int first, int last) {
    const auto at = [&](int i) { return points[static_cast<std::size_t>(std::clamp(i, first, last))].at; };
    const auto isTip = [&](int i) {  // a point on the axis is round unless it is sharp
        const auto& point = points[static_cast<std::size_t>(i)];
        return point.at.x <= 0 && !point.sharp;
    };
    const int steps = last - first == 1 ? 1 : 3;
    std::vector<Ring> rings;
    for (int i = first; i < last; ++i) {
        const vec2 from = at(i), to = at(i + 1);
        vec2 before = at(i - 1), after = at(i + 2);
        if (i == last - 1) after = isTip(last) ? vec2(-from.x, from.y) : to * 2.0f - from;
        if (i == first) before = isTip(first) ? vec2(-to.x, to.y) : from * 2.0f - to;
        for (int step = 0; step < steps + (i == last - 1); ++step) {
            const float t = static_cast<float>(step) / static_cast<float>(steps);
            const vec2 a = to - before, b = 2.0f * before - 5.0f * from + 4.0f * to - after,
                       c = 3.0f * from - before - 3.0f * to + after;
            const vec2 place = from + 0.5f * t * (a + t * (b + t * c)), way = a + t * (2.0f * b + 3.0f * t * c);
            const float length = glm::length(way);
            const vec2 normal = length > 1e-6f ? vec2(way.y, -way.x) / length : vec2(1, 0);
            rings.push_back({{std::max(place.x, 0.0f), place.y}, normal, points[static_cast<std::size_t>(i)].paint});
        }
    }
    return rings;
}

void Mesh::AddSpun(const std::vector<ProfilePoint>& profile, const Look& look) {
    const int count = static_cast<int>(profile.size());
    for (int first = 0, last = 1; last < count; first = last++) {
        while (last + 1 < count && !profile[static_cast<std::size_t>(last)].sharp) ++last;
        const std::vector<Ring> rings = Smooth(profile, first, last);
        for (std::size_t start = 0, end; start + 1 < rings.size(); start = end) {  // one grid for each paint
            const Paint paint = rings[start].paint;
            for (end = start + 1; end + 1 < rings.size() && rings[end].paint.color == paint.color;) ++end;
            AddGrid(static_cast<int>(end - start), look.segments, look, [&](int row, int column) {
                const Ring& ring = rings[start + static_cast<std::size_t>(row)];
                const float angle =
                    static_cast<float>(column) * glm::two_pi<float>() / static_cast<float>(look.segments);
                const vec3 out(std::cos(angle), 1, std::sin(angle));
                const vec3 position = out * vec3(ring.at.x, ring.at.y, ring.at.x);
                return Painted(paint, position, out * vec3(ring.normal.x, ring.normal.y, ring.normal.x),
                               vec3(position.y, position.x, position.z));
            });
        }
    }
}

void Mesh::AddBall(const Paint& paint, vec3 radii, const Look& look, float cap) {
    const int rows = cap < 180 ? 3 : look.segments / 2;
    Look scaled = look;
    scaled.scale *= radii;
    AddGrid(rows, look.segments, scaled, [&](int row, int column) {
        const float down = glm::radians(cap) * static_cast<float>(row) / static_cast<float>(rows);
        const float around = static_cast<float>(column) * glm::two_pi<float>() / static_cast<float>(look.segments);
        const vec3 normal(std::sin(down) * std::cos(around), std::cos(down), std::sin(down) * std::sin(around));
        return Painted(paint, normal, normal, normal * radii);
    });
}

void Mesh::AddBox(const Paint& paint, vec3 size, float bevel, const Look& look) {
    const vec3 half = size / 2.0f;
    bevel = std::clamp(bevel, 0.001f, std::min({half.x, half.y, half.z}) * 0.999f);
    const vec3 inner = half - bevel;
    const int longest = size.x >= size.y && size.x >= size.z ? 0 : size.z >= size.y ? 2 : 1;
    // Most vertices lie near the edges; those between them are for the light.
    constexpr int steps = 7;
    const auto across = [&](int step, int axis) {
        const float flat = inner[axis], round = flat + bevel * 0.45f;
        const float places[steps + 1] = {-half[axis], -round, -flat, -flat / 2, flat / 2, flat, round, half[axis]};
        return places[step];
    };
    for (int side = 0; side < 6; ++side) {
        const int out = side / 2, right = (out + 1) % 3, up = (out + 2) % 3;
        const float way = side % 2 ? 1.0f : -1.0f;
        AddGrid(steps, steps, look, [&](int row, int column) {
            vec3 onSide;
            onSide[out] = way * half[out];
            onSide[right] = across(row, right);
            onSide[up] = across(column, up);
            const vec3 core = glm::clamp(onSide, -inner, inner);
            const vec3 normal = glm::normalize(onSide - core);
            const vec3 position = core + normal * bevel;
            const vec3 along(position[longest], position[(longest + 1) % 3], position[(longest + 2) % 3]);
            return Painted(paint, position, normal, along);
        });
    }
}

void Mesh::AddRing(const Paint& paint, float radius, float thickness, float arc, const Look& look) {
    constexpr int sides = 8;
    AddGrid(look.segments, sides, look, [&](int row, int column) {
        const float along = glm::radians(arc) * static_cast<float>(row) / static_cast<float>(look.segments);
        const float around = static_cast<float>(column) * glm::two_pi<float>() / sides;
        const vec3 out(std::cos(along), 0, std::sin(along));
        const vec3 normal = out * std::cos(around) + vec3(0, std::sin(around), 0);
        const vec3 position = out * radius + normal * thickness;
        return Painted(paint, position, normal, position);
    });
}

}
