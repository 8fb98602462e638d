#include "engine/picture/flat_picture.h"
#include "engine/base/assets.h"
#include "engine/picture/glyphs.h"
#include "engine/picture/light.h"
#include "engine/picture/picture_cache.h"

#include <fmt/format.h>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>
#include <glm/trigonometric.hpp>

#include <algorithm>
#include <cmath>

namespace Workshop {

using glm::vec2;
using glm::vec4;

// How much of a shape covers a point: 0 to 1. `pixel` is the width of one.
static float Coverage(const FlatShape& shape, vec2 point, float pixel) {
    const float turn = glm::radians(shape.turn), cosine = std::cos(turn), sine = std::sin(turn);
    const vec2 half = shape.size / 2.0f, from = point - shape.at;
    const vec2 inside = vec2(from.x * cosine - from.y * sine, from.y * cosine + from.x * sine) / half;
    const auto angle = [&] { return std::atan2(inside.x, inside.y); };  // 0 is up
    float out = glm::length(inside);                                    // 1 at the edge
    float breadth = std::min(half.x, half.y);                           // from the centre to that edge
    if (shape.kind == FlatShape::Kind::Box) {
        out = std::max(std::abs(inside.x), std::abs(inside.y));
        breadth = out == std::abs(inside.x) ? half.x : half.y;
    }
    if (shape.kind == FlatShape::Kind::Star) {
        const float tip =
            std::abs(std::remainder(angle() * static_cast<float>(shape.points) / glm::two_pi<float>(), 1.0f));
        out /= glm::mix(1.0f, shape.depth, tip * 2);
    }
    const float edge = pixel / breadth, soft = std::max(shape.soft, edge);
    float covered = glm::smoothstep(0.0f, 1.0f, (1 + edge / 2 - out) / soft);
    if (shape.hole > 0) covered *= glm::smoothstep(0.0f, 1.0f, (out - shape.hole + edge / 2) / soft);
    if (shape.gaps > 0) {
        const float part = glm::two_pi<float>() / static_cast<float>(shape.gaps);
        const float angleFromGap = std::abs(std::remainder(angle(), part)) - glm::radians(shape.gap) / 2;
        covered *= glm::clamp(angleFromGap * glm::length(inside) / edge + 0.5f, 0.0f, 1.0f);
    }
    return covered * glm::mix(1.0f, glm::clamp(inside.y / 2 + 0.5f, 0.0f, 1.0f), shape.fade);
}

static Pixels DrawIcon(const std::string& name) {
    const DistanceField field = Service<Glyphs>().DrawIcon(name);
    Pixels pixels{field.size};
    for (const std::uint8_t distance : field.distances) {
        const int covered = std::clamp((distance - 128) * DistanceField::reach + 128, 0, 255);
        pixels.bytes.insert(pixels.bytes.end(), 4, static_cast<std::uint8_t>(covered));
    }
    return pixels;
}

static Pixels Draw(const FlatPicture& picture) {
    const int width = glm::clamp(picture.pixels, 1, 512);
    const float pixel = 1 / static_cast<float>(width);
    Pixels pixels{{width, width}};
    for (int i = 0; i < width * width; ++i) {
        const vec2 point = (vec2(i % width, width - 1 - i / width) + 0.5f) * pixel - 0.5f;
        vec4 color(0);
        for (const FlatShape& shape : picture.shapes) {
            const vec4 paint = vec4(shape.color.red, shape.color.green, shape.color.blue, 255) / 255.0f;
            const float covered = Coverage(shape, point, pixel) * static_cast<float>(shape.color.alpha) / 255;
            color += (paint - color) * covered;
        }
        for (int part = 0; part < 4; ++part)
            pixels.bytes.push_back(static_cast<std::uint8_t>(color[part] * 255 + 0.5f));
    }
    return pixels;
}

Pixels DrawFlat(const std::string& path) {
    if (path.starts_with(iconFolder)) return DrawIcon(path.substr(iconFolder.size()));
    FlatPicture picture;
    Service<Assets>().LoadInto(picture, "pictures/" + path + ".json");
    static_assert(sizeof(FlatShape) % 8 == 0);  // or its hash would miss the end
    std::string name = fmt::format("flat.{}-{}.{:016x}", path, LightVersion(), Hash(picture.shapes) + picture.pixels);
    std::replace(name.begin(), name.end(), '/', '.');  // the cache has no folders
    PictureCache& cache = OnDemand<PictureCache>();
    if (const std::optional<std::string> known = cache.Load(name)) {
        const auto width = static_cast<int>(std::lround(std::sqrt(known->size() / 4)));
        return {{width, width}, {known->begin(), known->end()}};
    }
    Pixels pixels = Draw(picture);
    cache.Save(name, {pixels.bytes.begin(), pixels.bytes.end()});
    return pixels;
}

}
