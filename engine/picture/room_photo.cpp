#include "engine/picture/room_photo.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "engine/picture/light.h"
#include "engine/picture/painter.h"
#include "engine/picture/room_light.h"
#include "engine/picture/room_model.h"

#include <fmt/ranges.h>
#include <glm/common.hpp>

namespace Workshop {

using glm::vec2;
using glm::vec3;

static const char* const floorCode = R"(
uniform sampler2D groundLight, water;
uniform float openLight;  // on the table, where nothing is near; 0: it is seen
uniform vec4 lightArea, board;  // lower corner, size: x and z
uniform vec2 cell;
uniform vec3 cellColor, otherCellColor, groove, shallows, depths, shore, waves;
const float slope = 0.8545;  // how much less deep the ground appears

void Water(inout vec3 paint, inout float finish, vec2 at) {
    float mask = texture(water, at / board.zw).r;
    if (mask < 0.3) return;
    float inside = (mask - 0.5) * 3.2;  // units from the shore, about
    vec3 wood = shore * (0.9 + 0.2 * Noise(vec3(place.x * 1.3, place.z * 9.0, 2.0)));
    paint = mix(paint * mix(1.0, 0.8, smoothstep(-0.42, -0.28, inside)), wood, smoothstep(-0.3, -0.26, inside));
    float line = place.z * 1.5 + 0.3 * sin(place.x * 2.1) + 0.2 * sin(place.x * 0.9 + 1.0);
    float part = sin(place.x * 1.05 + floor(line) * 2.4);
    float wave = smoothstep(0.07, 0.03, abs(fract(line) - 0.5) - 0.035 * smoothstep(0.3, 1.0, part)) *
                 smoothstep(0.35, 0.62, part);
    vec3 wet = mix(shallows, depths, smoothstep(0.0, 1.1, inside)) * (1.0 + 0.05 * Noise(vec3(place.xz * 1.5, 1.0)));
    wet = mix(wet, mix(shallows, waves, 0.8), wave * 0.62 * smoothstep(0.2, 0.45, inside));
    float bank = texture(water, (at + vec2(-0.22, 0.22)) / board.zw).r;  // throws its shadow on the water
    wet *= mix(0.55, 1.0, smoothstep(0.42, 0.62, bank));
    paint = mix(paint, wet, smoothstep(-0.03, 0.02, inside));
    finish = inside > -0.005 ? gloss : 0.0;
}

vec3 Cells(vec2 at) {
    vec2 index = floor(at / cell), part = fract(at / cell);
    bool isOther = mod(index.x + index.y, 2.0) > 0.5;
    float one = Chance(vec3(index, 3.0));
    vec3 wood = vec3(isOther ? place.zx : place.xz, one * 9.0) + vec3(0.0, 31.0, 31.0) * one;
    vec3 paint = isOther ? otherCellColor : cellColor;
    paint *= mix(0.955, 1.045, Noise(vec3(wood.x * 0.35, wood.y * 2.6, wood.z)));
    paint *= mix(0.975, 1.025, Noise(vec3(wood.x * 1.6, wood.y * 17.0, wood.z))) * mix(0.975, 1.025, one);
    vec2 toEdge = min(part, 1.0 - part) * cell * vec2(1.0, slope);
    float edge = min(toEdge.x, toEdge.y);
    paint = mix(groove, paint, smoothstep(0.015, 0.05, edge));
    bool isLit = part.x * cell.x < 0.12 || (1.0 - part.y) * cell.y < 0.14;
    paint *= 1.0 + (isLit ? 0.07 : -0.07) * smoothstep(0.05, 0.065, edge) * smoothstep(0.12, 0.07, edge);
    vec2 corner = (abs(at - board.zw * 0.5) - board.zw * 0.5) * vec2(1.0, slope) + 0.9;
    float border = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - 0.64;
    return mix(paint, vec3(0.93, 0.86, 0.66), 0.42 * smoothstep(0.055, 0.03, abs(border)));
}

void main() {
    vec3 paint = color, grain = wood;
    vec4 light = lit;
    float finish = kind;
    vec2 at = place.xz - board.xy;
    if (kind >= boardFloor) light = texture(groundLight, (place.xz - lightArea.xy) / lightArea.zw);
    if (kind == table && openLight > 0.0) {  // a shadow for whatever lies below
        float end = clamp((at.x - board.z - 0.8) * 1.7, 0.0, 1.0);  // before the picture does
        result = vec4(vec3(0.0), (1.0 - pow(min(light.g / openLight, 1.0), 1.0 / 2.2)) * (1.0 - end));
        return;
    }
    if (kind == boardFloor) {
        paint = Cells(at);
        finish = 0.0;
        Water(paint, finish, at);
    } else if (kind == table) {
        finish = oiledWood;
        grain = vec3(place.x * 0.5, place.z * 0.9, floor(place.z / 3.1) * 7.0);
        float plank = fract(place.z / 3.1);
        paint *= smoothstep(0.0, 0.02, min(plank, 1.0 - plank)) * 0.35 + 0.65;
    }
    // The lamp's light is brightest left of the middle.
    vec2 fromPool = (at - board.zw * vec2(0.5) + vec2(2.0, -6.0)) * vec2(1.0, slope) / vec2(15.0, 25.0);
    light.rgb *= mix(vec3(1.12, 1.07, 1.0), vec3(0.66, 0.63, 0.68), smoothstep(0.1, 1.25, length(fromPool)));
    result = Develop(Shade(normalize(way), paint, finish, grain, light.rgb, light.a));
})";

RoomPhoto::RoomPhoto(bool hasTable) : hasTable(hasTable), surface(MakeSurfaceProgram(floorCode)) {}

bool RoomPhoto::Update(const Room& room, const Recipes& recipes, float pixelsPerUnit, glm::ivec2 frameSize) {
    std::string seen = fmt::format("{} {} {} {} {} {}", room.theme, room.hasGate, fmt::join(room.cells, "/"),
                                   pixelsPerUnit, frameSize.x, frameSize.y);
    if (seen == shown) return false;
    shown = std::move(seen);
    Take(room, recipes, pixelsPerUnit, frameSize);
    return true;
}

// 8 texels a cell, blurred: where the value is a half lies the shore.
static Texture WaterMask(const RoomModel& model) {
    constexpr int texels = 8, reach = 3;
    const glm::ivec2 size(model.columns * texels, model.rows * texels);
    std::vector<float> mask, before;
    for (int i = 0; i < size.x * size.y; ++i) mask.push_back(model.IsWater(i % size.x / texels, i / size.x / texels));
    for (int pass = 0; pass < 6; ++pass) {
        before = mask;
        const glm::ivec2 way(pass % 2, 1 - pass % 2);
        for (int i = 0; i < size.x * size.y; ++i) {
            float sum = 0;
            for (int step = -reach; step <= reach; ++step) {
                const glm::ivec2 at =
                    glm::clamp(glm::ivec2(i % size.x, i / size.x) + way * step, glm::ivec2(0), size - 1);
                sum += before[static_cast<std::size_t>(at.y * size.x + at.x)];
            }
            mask[static_cast<std::size_t>(i)] = sum / (2 * reach + 1);
        }
    }
    std::vector<std::uint8_t> bytes;
    for (const float value : mask) bytes.push_back(static_cast<std::uint8_t>(value * 255 + 0.5f));
    return {size, Texture::Kind::Gray, bytes.data()};
}

void RoomPhoto::SetFloor(const RoomModel& model) const {
    const std::pair<const char*, Color> colors[] = {{"cellColor", theme.cell}, {"otherCellColor", theme.otherCell},
                                                    {"groove", theme.groove},  {"shallows", theme.shallows},
                                                    {"depths", theme.depths},  {"shore", theme.shore},
                                                    {"waves", theme.waves}};
    for (const auto& [name, color] : colors) surface.Set(name, ToLinear(color));
    surface.Set("cell", Room::cellSize);
    surface.Set("board", glm::vec4(model.Corner(), vec2(model.columns, model.rows) * Room::cellSize));
    surface.Set("openLight", hasTable ? 0 : OpenFloor().g);
    surface.Set("groundLight", 0);
    surface.Set("water", 1);
}

void RoomPhoto::Take(const Room& room, const Recipes& recipes, float pixelsPerUnit, glm::ivec2 frameSize) {
    theme = {};
    Guard(&room, "theme", [&] { Service<Assets>().LoadInto(theme, "rooms/" + room.theme + ".json"); });
    RoomModel model(room, theme, recipes);
    const RoomLight light(model.solid, {model.Corner(), {model.halfWidth, model.far}});
    const Texture groundLight(light.size, Texture::Kind::Light, light.ground.data()), water = WaterMask(model);
    surface.Use();
    SetFloor(model);
    surface.Set("lightArea", glm::vec4(light.area.low, light.area.high - light.area.low));
    const auto draw = [&](const Mesh& mesh, glm::ivec2 low, glm::ivec2 high) {
        groundLight.Bind(0);
        water.Bind(1);
        const View view{vec2(low) / pixelsPerUnit, vec2(high) / pixelsPerUnit};
        DrawSurface(surface, mesh, view, {0, sightline.y, -sightline.x});
    };

    const auto pixels = [&](float x, float z) { return glm::ivec2(vec2(x, z * sightline.y) * pixelsPerUnit); };
    glm::ivec2 low = pixels(-model.halfWidth - 1, model.near - 1),
               high = pixels(model.halfWidth + 1.4f, model.far + 4.5f);
    glm::ivec2 end = high;
    corner = low;
    if (hasTable) {  // all that the camera can see while its middle is on the board, and a little more for when it shakes
        const glm::ivec2 reach = frameSize / 2 + 32;
        corner = pixels(0, model.near) - reach;
        end = pixels(0, model.far) + reach;
        low = glm::max(low, corner);
        high = glm::min(high, end);
    }
    picture = std::make_unique<Framebuffer>(end - corner, false, false);
    picture->Use();
    if (hasTable) {  // only round the board, since each of its pixels takes long
        const auto drawTable = [&](glm::ivec2 from, glm::ivec2 to) {
            if (from.x >= to.x || from.y >= to.y) return;
            DrawWithin(from - corner, to - from);
            draw(model.table, corner, end);
        };
        drawTable(corner, {end.x, low.y});
        drawTable({corner.x, high.y}, end);
        drawTable({corner.x, low.y}, {low.x, high.y});
        drawTable({high.x, low.y}, {end.x, high.y});
        DrawWithin();
    }

    // The board has fine edges. To draw it at twice the size would shade each pixel four times.
    Mesh all = std::move(model.solid);
    all.Add(model.floor);
    all.Add(model.table);
    const SmoothTarget board(high - low);
    board.Clear({0, 0, 0, 1});
    draw(all, low, high);
    board.CopyTo(*picture, low - corner, high - low);
}

bool RoomPhoto::Covers(glm::ivec2 frameSize, glm::ivec2 origin) const {
    const glm::ivec2 low = frameSize / 2 + origin + corner, high = low + picture->size;
    return glm::all(glm::lessThanEqual(low, glm::ivec2(0))) && glm::all(glm::greaterThanEqual(high, frameSize));
}

void RoomPhoto::CopyTo(const Target& frame, glm::ivec2 origin) const {
    picture->CopyTo(frame, frame.size / 2 + origin + corner, picture->size);
}

void RoomPhoto::PaintRest(const Room& room, Painter& painter) const {
    const Vec3 place = room.transform.Position();
    const int rows = static_cast<int>(room.cells.size());
    if (const Album::Print* print = theme.print.empty() ? nullptr : painter.album.Find(theme.print))
        for (int row = 1; row < rows; row += 3) {
            const std::string& cells = room.cells[static_cast<std::size_t>(rows - 1 - row)];
            const int column = row * 7 % 13;  // looks like chance, and is the same every time
            if (column >= static_cast<int>(cells.size()) || cells[static_cast<std::size_t>(column)] != '.') continue;
            const float x = static_cast<float>(column) - static_cast<float>(cells.size() - 1) / 2;
            const vec2 at = painter.Place(place + Vec3(x, 0, static_cast<float>(row)) *
                                                      Vec3(Room::cellSize.x, 0, Room::cellSize.y));
            Painter::Quad quad = Painter::MakeQuad(*print, at, vec2(painter.pixelsPerUnit * 1.3f));
            quad.color = quad.upperColor = ToVector(theme.printColor);
            painter.Add(Painter::Layer::Ground, quad, 1e6f);
        }

    const auto* doors =
        room.hasGate && rows > 0 && room.gateOpen < 1 ? painter.album.FindFigure("gate_doors", "", 0) : nullptr;
    if (!doors) return;
    const Vec3 at = place + Vec3(0, 0, (static_cast<float>(rows) - 0.5f) * Room::cellSize.y + 0.4f);
    const vec2 scale = vec2(1, 1 - room.gateOpen) * painter.pixelsPerUnit;
    painter.Add(Painter::Layer::Standing, Painter::MakeQuad(doors->figure, painter.Place(at), scale), at.z);
}

}
