#include "engine/picture/room_shot.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "engine/picture/room_light.h"
#include "engine/picture/room_model.h"
#include "engine/picture/surface.h"

#include <glm/common.hpp>

#include <optional>

namespace Workshop {

using glm::vec2;
using glm::vec3;

static const char* const floorCode = R"(
uniform sampler2D groundLight, water;
uniform float openLight;  // of an open floor, when only shadows take the table's place; 0: the table is drawn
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
    if (kind == table && openLight > 0.0) {  // only its shadow, over whatever the picture will lie on
        float end = clamp((at.x - board.z - 0.8) * 1.7, 0.0, 1.0);  // the shadow fades before the picture ends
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

Program RoomShot::MakeProgram() { return MakeSurfaceProgram(floorCode); }

constexpr glm::ivec2 usualSize(3);  // of a small texture: powers of two would need another translation of the program

void RoomShot::Try(const Program& surface) {
    const glm::ivec2 size = usualSize;
    const Texture light(size, Texture::Kind::Light), water(size, Texture::Kind::Gray);
    const Framebuffer table(size);
    const SmoothTarget board(size);
    surface.Use();
    surface.Set("water", 1);
    for (const Target* each : {static_cast<const Target*>(&table), static_cast<const Target*>(&board)}) {
        each->Use();
        light.Bind(0);
        water.Bind(1);
        DrawSurface(surface, {{Vertex()}, {0, 0, 0}}, {{0, 0}, {1, 1}}, {0, 1, 0});
    }
}

// 8 texels a cell, blurred: where the value is a half lies the shore.
static Texture WaterMask(const RoomModel& model) {
    constexpr int texels = 8, reach = 3;
    if (model.floor.corners.empty()) return {usualSize, Texture::Kind::Gray, std::vector<char>(9).data()};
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

struct RoomShot::Scenery {
    RoomModel model;
    std::optional<RoomLight> light = {};
    std::optional<Texture> groundLight = {}, water = {};
    Mesh board = {};  // with all that stands there
};

static RoomTheme LoadTheme(const std::string& name) {
    RoomTheme theme;
    Guard(nullptr, "theme", [&] { Service<Assets>().LoadInto(theme, "rooms/" + name + ".json"); });
    return theme;
}

std::unique_ptr<Framebuffer> UnusedPictures::Take(glm::ivec2 size) {
    // Home has another size, or the window has changed.
    std::erase_if(all, [&](const auto& each) { return each->size != size; });
    if (all.empty()) return std::make_unique<Framebuffer>(size, false, false);
    auto picture = std::move(all.back());
    all.pop_back();
    return picture;
}

void UnusedPictures::Return(std::unique_ptr<Framebuffer> picture) {
    if (picture) all.push_back(std::move(picture));
}

RoomShot::RoomShot(const RoomView& view, const Recipes& recipes, const Program& surface, bool hasTable,
                   UnusedPictures& unused)
    : view(view),
      theme(LoadTheme(view.look.theme)),
      surface(surface),
      hasTable(hasTable),
      scenery(new Scenery{RoomModel(view.look, theme, recipes)}) {
    const RoomModel& model = scenery->model;
    const auto pixels = [&](float x, float z) { return glm::ivec2(vec2(x, z * sightline.y) * view.pixelsPerUnit); };
    corner = boardLow = pixels(-model.halfWidth - 1, model.near - 1);
    end = boardHigh = pixels(model.halfWidth + 1.4f, model.far + 4.5f);
    if (hasTable) {  // all that the camera can see while its middle is on the board, and a little more for when it shakes
        const glm::ivec2 reach = view.frameSize / 2 + 32;
        corner = pixels(0, model.near) - reach;
        end = pixels(0, model.far) + reach;
        boardLow = glm::max(boardLow, corner);
        boardHigh = glm::min(boardHigh, end);
    }
    strip = corner.y;
    picture = unused.Take(end - corner);
}

RoomShot::~RoomShot() = default;

bool RoomShot::Advance(int cores) {
    if (!scenery) return false;
    RoomModel& model = scenery->model;
    std::optional<RoomLight>& light = scenery->light;
    if (!light) light.emplace(model.solid, RoomLight::Area{model.Corner(), {model.halfWidth, model.far}});
    else if (light->Add(cores)) return true;
    else if (!scenery->water) SetUp();
    else TakeStrip();
    if (strip == end.y) scenery = nullptr;
    return true;
}

void RoomShot::SetUp() {
    const RoomModel& model = scenery->model;
    const RoomLight& light = *scenery->light;
    scenery->groundLight.emplace(light.size, Texture::Kind::Light, light.Ground());
    scenery->water = WaterMask(model);
    scenery->board = model.solid;
    light.Shine(scenery->board);
    scenery->board.Add(model.floor);
    scenery->board.Add(model.table);
}

void RoomShot::TakeStrip() {
    constexpr int height = 20, tableHeight = 8 * height;  // at a time; most of the board is wood, which takes long
    const bool hasBoard = strip >= boardLow.y && strip < boardHigh.y;
    const int border = hasBoard ? boardHigh.y : strip < boardLow.y ? boardLow.y : end.y;
    const int top = std::min(strip + (hasBoard ? height : tableHeight), border);
    if (hasBoard) {
        DrawTable({corner.x, strip}, {boardLow.x, top});
        DrawTable({boardHigh.x, strip}, {end.x, top});
        DrawBoard({boardLow.x, strip}, {boardHigh.x, top});
    } else {
        DrawTable({corner.x, strip}, {end.x, top});
    }
    strip = top;
}

void RoomShot::DrawTable(glm::ivec2 low, glm::ivec2 high) const {
    if (low.x >= high.x) return;
    picture->Use();
    DrawWithin(low - corner, high - low);
    Draw(scenery->model.table, corner, end);
    DrawWithin();
}

// The triangles of a mesh that may be seen between two heights.
static Mesh Between(const Mesh& mesh, float low, float high) {
    Mesh part;
    const auto height = [&](std::uint32_t corner) {
        const vec3& at = mesh.vertices[corner].position;
        return at.y * sightline.x + at.z * sightline.y;
    };
    for (std::size_t i = 0; i + 2 < mesh.corners.size(); i += 3) {
        const std::uint32_t* const corners = &mesh.corners[i];
        const auto [least, most] = std::minmax({height(corners[0]), height(corners[1]), height(corners[2])});
        if (most < low || least > high) continue;
        for (int k = 0; k < 3; ++k) {
            part.corners.push_back(static_cast<std::uint32_t>(part.vertices.size()));
            part.vertices.push_back(mesh.vertices[corners[k]]);
        }
    }
    return part;
}

// The board has fine edges. To draw it at twice the size would shade each pixel four times.
void RoomShot::DrawBoard(glm::ivec2 low, glm::ivec2 high) const {
    const SmoothTarget smooth(high - low);
    smooth.Clear({0, 0, 0, 1});
    const auto units = [&](int pixels) { return static_cast<float>(pixels) / view.pixelsPerUnit; };
    Draw(Between(scenery->board, units(low.y - 1), units(high.y + 1)), low, high);
    smooth.CopyTo(*picture, low - corner, high - low);
}

void RoomShot::Draw(const Mesh& mesh, glm::ivec2 low, glm::ivec2 high) const {
    const RoomModel& model = scenery->model;
    const RoomLight::Area& lit = scenery->light->area;
    const std::pair<const char*, Color> colors[] = {{"cellColor", theme.cell}, {"otherCellColor", theme.otherCell},
                                                    {"groove", theme.groove},  {"shallows", theme.shallows},
                                                    {"depths", theme.depths},  {"shore", theme.shore},
                                                    {"waves", theme.waves}};
    surface.Use();
    for (const auto& [name, color] : colors) surface.Set(name, ToLinear(color));
    surface.Set("cell", Room::cellSize);
    surface.Set("board", glm::vec4(model.Corner(), vec2(model.columns, model.rows) * Room::cellSize));
    surface.Set("lightArea", glm::vec4(lit.low, lit.high - lit.low));
    surface.Set("openLight", hasTable ? 0 : OpenFloor().g);
    surface.Set("groundLight", 0);
    surface.Set("water", 1);
    scenery->groundLight->Bind(0);
    scenery->water->Bind(1);
    DrawSurface(surface, mesh, {vec2(low) / view.pixelsPerUnit, vec2(high) / view.pixelsPerUnit},
                {0, sightline.y, -sightline.x});
}

}
