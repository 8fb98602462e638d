#include "engine/base/clock.h"
#include "engine/picture/painter.h"
#include "engine/picture/picture.h"
#include "engine/picture/surface.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>

// How each kind of renderer gives the painter its quads.

using namespace Workshop;
using glm::vec2;
using glm::vec3;
using glm::vec4;
using Layer = Painter::Layer;

// Which of the photographs shows a figure that looks this way. Those that look aside turn a little to the viewer, so
// that one sees their faces.
static int HeadingOf(const Quat& rotation) {
    const Vec3 ahead = rotation * Vec3(0, 0, 1);
    const float angle = std::atan2(-ahead.x, -ahead.z);
    const float shown = (angle - 0.45f * std::sin(angle)) / glm::two_pi<float>() * headings;
    return (static_cast<int>(std::lround(shown)) + headings) % headings;
}

// The red of its blush lies over its glaze.
vec4 Figure::Coat() const {
    const vec4 below = vec4(glaze.red, glaze.green, glaze.blue, glaze.alpha) / 255.0f;
    const float covered = blush + below.a * (1 - blush);
    return {glm::mix(vec3(below), vec3(1.5f, 0.3f, 0.2f), covered > 0 ? blush / covered : 0), covered};
}

void Figure::Paint(Painter& painter) const {
    const auto* prints =
        recipe.empty() ? nullptr : painter.album.FindFigure(recipe, pose, HeadingOf(transform.Rotation()));
    if (!prints) return;
    const Vec3 place = transform.Position(), size = transform.Scale();
    const vec2 scale = vec2(size.x, size.y) * painter.pixelsPerUnit;
    const vec4 tint = ToVector(color);

    Painter::Quad quad = Painter::MakeQuad(prints->figure, painter.Place(place + Vec3(0, lift, 0)), scale, lean);
    quad.color = quad.upperColor = tint;
    quad.flash = {vec3(flashColor.red, flashColor.green, flashColor.blue) / 255.0f, flash};
    quad.glaze = Coat();
    painter.Add(Layer::Standing, quad, Depth(place), order);
    if (!shadow) return;
    quad = Painter::MakeQuad(prints->shadow, painter.Place({place.x, 0, place.z}), vec2(scale.x), 0);
    quad.color = quad.upperColor = tint;
    painter.Add(still ? Layer::StillShadows : Layer::Shadows, quad);
}

void Sprite::Paint(Painter& painter) const {
    const Album::Print* print = picture.empty() ? nullptr : painter.album.Find(picture);
    if (!print) return;
    const Vec3 place = transform.Position(), stretch = transform.Scale();
    const float height = size * painter.pixelsPerUnit;
    const vec2 scale = vec2(flipX ? -stretch.x : stretch.x, onGround ? stretch.z : stretch.y) * height;
    const Vec3 ahead = transform.Rotation() * Vec3(0, 0, 1);
    const float heading = onGround ? glm::degrees(std::atan2(ahead.x, ahead.z)) : 0;
    Painter::Quad quad = Painter::MakeQuad(*print, {0, 0}, scale, turn + heading);
    const vec2 middle = painter.Place(place);
    for (vec2* corner : {&quad.lowerLeft, &quad.lowerRight, &quad.upperLeft, &quad.upperRight})
        *corner = middle + *corner * vec2(1, onGround ? sightline.y : 1);
    quad.color = quad.upperColor = ToVector(color, glows && !onGround);
    const Layer ground = glows ? Layer::Lights : Layer::Ground;
    painter.Add(onGround ? ground : Layer::Standing, quad, onGround ? 0 : Depth(place), order);

    const Album::Print* below = shadow ? painter.album.Find("marks/shadow") : nullptr;
    if (!below) return;
    quad = Painter::MakeQuad(*below, painter.Place({place.x, 0, place.z}), vec2(1, 0.8f) * height, 0);
    painter.Add(Layer::Shadows, quad);
}

// A band along points on the frame. Each point has its own width and colour.
namespace {
struct BandPoint {
    vec2 place;
    float width;  // pixels
    vec4 color;
};
struct BandLook {
    Layer layer = Layer::Standing;
    float depth = 0;
    int order = 0;
    bool repeats = false;  // the picture, else it is stretched over each piece
    float offset = 0;
};
}

static void AddBand(Painter& painter, const std::vector<BandPoint>& points, const std::string& picture, BandLook look) {
    const Album::Print* print = points.size() < 2 ? nullptr : painter.album.Find(picture);
    if (!print) return;
    const auto side = [&](std::size_t i, vec2 piece) {  // to the right of the way, so that neighbours meet
        vec2 way = points[std::min(i + 1, points.size() - 1)].place - points[i == 0 ? 0 : i - 1].place;
        const bool turnsBack = glm::dot(way, piece) < 0.6f * glm::length(way) * glm::length(piece);
        if (turnsBack) way = piece;  // or the band would grow thin there
        const float length = glm::length(way);
        return length > 0 ? vec2(way.y, -way.x) / length * points[i].width / 2.0f : vec2(0);
    };
    float along = look.offset;  // in pictures
    for (std::size_t i = 0; i + 1 < points.size(); ++i) {
        const BandPoint &from = points[i], &to = points[i + 1];
        const vec2 piece = to.place - from.place;
        const float length = glm::length(piece);
        const float pictures = look.repeats ? length / std::max(from.width, 1.0f) : 1;
        for (float start = 0; start < pictures;) {  // a piece never reaches beyond the end of the picture
            const float inPicture = look.repeats ? along - std::floor(along) : 0;
            const float end = std::min(pictures, start + std::max(1 - inPicture, 0.01f));
            const float t0 = start / pictures, t1 = end / pictures;
            const vec2 place0 = glm::mix(from.place, to.place, t0), place1 = glm::mix(from.place, to.place, t1);
            const vec2 side0 = glm::mix(side(i, piece), side(i + 1, piece), t0),
                       side1 = glm::mix(side(i, piece), side(i + 1, piece), t1);
            const vec4& uv = print->uv;
            const float v0 = glm::mix(uv.y, uv.w, inPicture), v1 = glm::mix(uv.y, uv.w, inPicture + end - start);
            painter.Add(look.layer,
                        {place0 - side0,
                         place0 + side0,
                         place1 - side1,
                         place1 + side1,
                         {uv.x, v0, uv.z, v1},
                         glm::mix(from.color, to.color, t0),
                         glm::mix(from.color, to.color, t1)},
                        look.depth, look.order);
            along += end - start;
            start = end;
        }
    }
}

void Line::Paint(Painter& painter) const {
    std::vector<BandPoint> band;
    float nearest = 1e9f;
    const std::size_t count = points.size() + (loop && points.size() > 2);
    for (std::size_t i = 0; i < count; ++i) {
        const Vec3 point = points[i % points.size()];
        const float t = count > 1 ? static_cast<float>(i) / static_cast<float>(count - 1) : 0;
        band.push_back({painter.Place(point), glm::mix(startWidth, endWidth, t) * painter.pixelsPerUnit,
                        glm::mix(ToVector(color, glows), ToVector(endColor, glows), t)});
        nearest = std::min(nearest, Depth(point));
    }
    AddBand(
        painter, band, texture.empty() ? "lines/plain" : texture,
        {onGround ? Layer::Ground : Layer::Standing, onGround ? 0 : nearest, order, !texture.empty(), textureOffset});
}

void Trail::Paint(Painter& painter) const {
    std::vector<BandPoint> band;
    const auto add = [&](Vec3 place, double age) {
        const float left = 1 - static_cast<float>(age) / std::max(seconds, 0.001f);
        band.push_back({painter.Place(place), width * left * painter.pixelsPerUnit,
                        glm::mix(ToVector(endColor), ToVector(startColor), left)});
    };
    // The object is shown where it was a fixed step ago, so the newest points lie before it.
    for (const Point& point : points)
        if (const double age = GameTime() - point.time; age > Clock::fixedStep)
            add(point.position, std::min(age, double{seconds}));
    add(transform.Position(), 0);
    AddBand(painter, band, "lines/plain", {Layer::Standing, Depth(transform.Position()), order});
}

void Particles::Paint(Painter& painter) const {
    const Album::Print* print = flying.empty() ? nullptr : painter.album.Find(picture);
    if (!print) return;
    for (const Particle& each : flying) {
        const float age = static_cast<float>((GameTime() - each.birth) / each.lifetime);
        const float now = each.size * glm::mix(1.0f, endSize, age) * painter.pixelsPerUnit;
        Painter::Quad quad = Painter::MakeQuad(*print, painter.Place(each.position), vec2(now), each.turn);
        quad.color = quad.upperColor = glm::mix(ToVector(color, glows), ToVector(endColor, glows), age);
        painter.Add(Layer::Standing, quad, Depth(each.position), order);
    }
}
