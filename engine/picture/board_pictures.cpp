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
    std::vector<std::uint64_t> looks{LightVersion(), HashText(prefab), HashText(themeFile), Hash(model.solid.vertices),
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

std::unique_ptr<BoardPictures::Print> BoardPictures::Read(const std::string& bytes) const {
    const glm::ivec2 canvas(Camera::canvasSize * sharpness);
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
    return std::make_unique<Print>(Texture(cut.size, Texture::Kind::Color, bytes.data() + sizeof cut), within);
}

const BoardPictures::Print* BoardPictures::Find(const std::string& board) {
    if (prints.try_emplace(board).second) Guard(nullptr, "board", [&] { Begin(board); });
    return prints[board].get();
}

void BoardPictures::Begin(const std::string& board) {
    const std::string prefab = "prefabs/" + board + ".json";
    auto world = SetUp(prefab);
    const std::string name = fmt::format("board_{}.{}-{:016x}", board.substr(boardFolder.size()), sharpness,
                                         LookOf(prefab, *world, recipes));
    const auto known = OnDemand<PictureCache>().Load(name);
    if (known && (prints[board] = Read(*known))) return;
    missing.push_back({board, name, std::move(world)});
    while (waits && !missing.empty()) Advance();
}

void BoardPictures::Advance() {
    if (!tools) tools = std::make_unique<Tools>();
    bool isDone = false;
    const bool isFine = Guard(nullptr, "board", [&] { isDone = Take(missing.front()); });
    if (isDone || !isFine) missing.pop_front();
    if (missing.empty()) tools = nullptr;
}

bool BoardPictures::Take(const Sitting& sitting) {
    const Camera& camera = *sitting.world->GetInChildren<Camera>();
    const Room& room = *sitting.world->GetInChildren<Room>();
    auto& [album, painter, roomPhoto] = *tools;

    const glm::ivec2 size(Camera::canvasSize * sharpness);
    painter.Begin(camera, sharpness * camera.CanvasUnits());
    const RoomView view{room, painter.pixelsPerUnit, size};
    if (!waits && roomPhoto.Foresee(view, album.recipes)) return false;
    roomPhoto.Update(view, album.recipes);
    album.BeginFrame(waits ? 1000 : 0);
    roomPhoto.PaintRest(room, painter);
    for (const Ref<Renderer>& each : sitting.world->GetAllInChildren<Renderer>()) each->Paint(painter);
    if (!album.IsComplete()) return false;

    const Framebuffer canvas(size);
    canvas.Clear(glm::vec4(0));
    roomPhoto.CopyTo(canvas, painter.Place(room.transform.Position()) - painter.middle);
    canvas.Use();
    painter.DrawStill(canvas.size, painter.middle);
    painter.Draw(canvas.size);
    const std::string cut = CutOut(canvas.Read());
    OnDemand<PictureCache>().Save(sitting.name, cut);
    prints[sitting.board] = Read(cut);
    return true;
}

void BoardPictures::BeginFrame(float pixelsPerCanvasUnit, bool mayWait) {
    waits = mayWait;
    const float needed = std::clamp(std::ceil(pixelsPerCanvasUnit - 0.25f), 1.0f, 2.0f);  // the build has both
    if (needed > sharpness) {
        sharpness = needed;
        missing.clear();
        const auto old = std::exchange(prints, {});
        for (const auto& [board, print] : old) Find(board);  // rather now than when a page turns
    }
    if (!missing.empty()) Advance();
}

}
