#include "engine/picture/board_pictures.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "engine/picture/picture.h"
#include "engine/picture/picture_cache.h"
#include "engine/picture/room_model.h"
#include "engine/scene/prefab.h"

#include <fmt/format.h>
#include <glm/common.hpp>

#include <algorithm>
#include <cstring>

namespace Workshop {

// The objects of a board. Nobody wakes, they only stand there.
static std::unique_ptr<GameObject> SetUp(const std::string& prefab) {
    auto world = std::make_unique<GameObject>("");
    world->SetActive(false);
    ApplyPrefab(*world, prefab);
    return world;
}

static std::uint64_t HashText(const std::string& asset) {
    return std::hash<std::string>()(Service<Assets>().LoadText(asset));
}

// Changes with all that can be seen on the board.
static std::uint64_t LookOf(const std::string& prefab, const GameObject& world, const Recipes& recipes) {
    const Room& room = *world.GetInChildren<Room>();
    const std::string themeFile = "rooms/" + room.theme + ".json";
    RoomTheme theme;
    Service<Assets>().LoadInto(theme, themeFile);
    const RoomModel model(room, theme, recipes);
    std::vector<std::uint64_t> looks{lightVersion, HashText(prefab), HashText(themeFile), Hash(model.solid.vertices),
                                     Hash(model.table.vertices)};

    std::set<std::string> pictures{theme.print};
    for (const Ref<Sprite>& each : world.GetAllInChildren<Sprite>()) pictures.insert(each->picture);
    for (const Ref<Figure>& each : world.GetAllInChildren<Figure>())
        pictures.insert(std::string(figureFolder) + each->recipe + ':' + each->pose);
    for (const std::string& each : pictures) {
        const std::string file = "pictures/" + each + ".json";
        if (each.starts_with(figureFolder)) {
            const FigureName figure = SplitFigure(each.substr(figureFolder.size()));
            looks.push_back(Subject(recipes, figure.recipe, figure.pose).look);
        } else if (Service<Assets>().Has(file)) {  // icons stay as they are
            looks.push_back(HashText(file));
        }
    }
    return Hash(looks);
}

namespace {
// What is left of a photograph when its empty edges are cut off, as the cache keeps it: this, then its pixels.
struct Cut {
    glm::ivec2 low, size;  // from the upper left of the canvas
};
}

static std::string CutOut(const Pixels& canvas) {
    const auto pixel = [&](int x, int y) { return &canvas.bytes[static_cast<std::size_t>(y * canvas.size.x + x) * 4]; };
    glm::ivec2 low = canvas.size, high(0);
    for (int y = 0; y < canvas.size.y; ++y)
        for (int x = 0; x < canvas.size.x; ++x)
            if (pixel(x, y)[3] > 0) low = glm::min(low, {x, y}), high = glm::max(high, {x + 1, y + 1});
    const Cut cut{low, glm::max(high - low, 0)};
    std::string bytes(reinterpret_cast<const char*>(&cut), sizeof cut);
    for (int y = low.y; y < high.y; ++y)
        bytes.append(reinterpret_cast<const char*>(pixel(low.x, y)), static_cast<std::size_t>(cut.size.x) * 4);
    return bytes;
}

static std::unique_ptr<BoardPictures::Print> Read(const std::string& bytes, glm::ivec2 canvas) {
    Cut cut;
    if (bytes.size() < sizeof cut) return nullptr;
    std::memcpy(&cut, bytes.data(), sizeof cut);
    const glm::ivec2 high = cut.low + cut.size;
    const bool fits = glm::all(glm::greaterThanEqual(cut.low, glm::ivec2(0))) &&
                      glm::all(glm::greaterThan(cut.size, glm::ivec2(0))) && glm::all(glm::lessThanEqual(high, canvas));
    if (!fits || bytes.size() != sizeof cut + static_cast<std::size_t>(cut.size.x * cut.size.y) * 4) return nullptr;
    const glm::vec2 whole(canvas);
    const glm::vec4 within(glm::vec2(cut.low.x, canvas.y - high.y) / whole,
                           glm::vec2(high.x, canvas.y - cut.low.y) / whole);
    return std::make_unique<BoardPictures::Print>(Texture(cut.size, Texture::Kind::Color, bytes.data() + sizeof cut),
                                                  within);
}

const BoardPictures::Print* BoardPictures::Find(const std::string& board) {
    const auto [place, isNew] = prints.try_emplace(board);
    if (isNew) Guard(nullptr, "board", [&] { place->second = Develop(board); });
    return place->second.get();
}

std::unique_ptr<BoardPictures::Print> BoardPictures::Develop(const std::string& board) {
    const std::string prefab = "prefabs/" + board + ".json";
    const auto world = SetUp(prefab);
    const std::string name = fmt::format("board_{}.{}-{:016x}", board.substr(boardFolder.size()), sharpness,
                                         LookOf(prefab, *world, recipes));
    const glm::ivec2 canvas(Camera::canvasSize * sharpness);
    PictureCache& cache = OnDemand<PictureCache>();
    if (const auto known = cache.Load(name))
        if (auto print = Read(*known, canvas)) return print;
    const std::string cut = CutOut(Take(*world));
    cache.Save(name, cut);
    return Read(cut, canvas);
}

Pixels BoardPictures::Take(const GameObject& world) {
    const Camera& camera = *world.GetInChildren<Camera>();
    const Room& room = *world.GetInChildren<Room>();
    if (!tools) tools = std::make_unique<Tools>();
    auto& [album, painter, roomPhoto] = *tools;

    const Framebuffer canvas(glm::ivec2(Camera::canvasSize * sharpness));
    painter.Begin(camera, sharpness * camera.CanvasUnits());
    album.BeginRoom(room);
    roomPhoto.Update({room, painter.pixelsPerUnit, canvas.size}, album.recipes);
    canvas.Clear(glm::vec4(0));
    roomPhoto.CopyTo(canvas, painter.Place(room.transform.Position()));
    roomPhoto.PaintRest(room, painter);
    for (const Ref<Renderer>& each : world.GetAllInChildren<Renderer>()) each->Paint(painter);
    canvas.Use();  // figures may have been photographed meanwhile
    painter.Draw(canvas.size);
    return canvas.Read();
}

void BoardPictures::FitTo(float pixelsPerCanvasUnit) {
    // The build has photographed both.
    const float needed = std::clamp(std::ceil(pixelsPerCanvasUnit - 0.25f), 1.0f, 2.0f);
    if (needed <= sharpness) return;
    sharpness = needed;
    const auto old = std::exchange(prints, {});
    for (const auto& [board, print] : old) Find(board);  // rather now than when a page turns
    PutToolsAway();
}

}
