#include "engine/picture/board_pictures.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "engine/picture/picture.h"
#include "engine/scene/prefab.h"

#include <fmt/format.h>
#include <glm/common.hpp>

#include <algorithm>
#include <cstring>
#include <filesystem>

namespace Workshop {

namespace fs = std::filesystem;

static std::vector<std::string> FilesIn(const std::string& folder) {
    const fs::path top = Service<Assets>().Path("");
    std::vector<std::string> files;
    for (const fs::path& file : fs::recursive_directory_iterator(top / folder))
        if (fs::is_regular_file(file)) files.push_back(fs::relative(file, top));
    std::sort(files.begin(), files.end());
    return files;
}

// Changes with all that a board may show: to read that is quicker than to find out what one board needs.
static std::uint64_t HashLooks() {
    std::vector<char> all;
    for (const char* folder : {"figures", "look", "pictures", "prefabs/boards", "rooms"})
        for (const std::string& file : FilesIn(folder)) {
            const std::string text = file + Service<Assets>().LoadText(file);
            all.insert(all.end(), text.begin(), text.end());
        }
    all.resize((all.size() + 7) / 8 * 8);
    return Hash(all) + lightVersion;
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
    const glm::ivec2 canvas(Camera::canvasSize * sharpness);
    if (looks == 0) looks = HashLooks();
    const std::string name = fmt::format("board_{}.{}-{:016x}", board.substr(boardFolder.size()), sharpness, looks);
    if (const auto known = cache.Load(name))
        if (auto print = Read(*known, canvas)) return print;
    const std::string cut = CutOut(Take(board));
    cache.Save(name, cut);
    return Read(cut, canvas);
}

Pixels BoardPictures::Take(const std::string& board) {
    GameObject world("");
    world.SetActive(false);  // nobody wakes, they only stand there
    ApplyPrefab(world, "prefabs/" + board + ".json");
    const Camera& camera = *world.GetInChildren<Camera>();
    const Room& room = *world.GetInChildren<Room>();
    if (!tools) tools = std::make_unique<Tools>();
    auto& [album, painter, roomPhoto] = *tools;

    const Framebuffer canvas(glm::ivec2(Camera::canvasSize * sharpness));
    painter.Begin(camera, sharpness * camera.CanvasUnits());
    album.BeginRoom(room);
    roomPhoto.Update(room, album.recipes, painter.pixelsPerUnit, canvas.size);
    canvas.Clear(glm::vec4(0));
    roomPhoto.CopyTo(canvas, painter.Place(room.transform.Position()));
    roomPhoto.PaintRest(room, painter);
    for (const Ref<Renderer>& each : world.GetAllInChildren<Renderer>()) each->Paint(painter);
    canvas.Use();  // figures may have been photographed meanwhile
    painter.Draw(canvas.size);
    return canvas.Read();
}

void BoardPictures::FitTo(float pixelsPerCanvasUnit) {
    // In steps, so that few sizes of a window need photographs of their own.
    const float needed = std::clamp(std::ceil(pixelsPerCanvasUnit * 2 - 0.25f) / 2, 1.0f, 2.0f);
    if (needed <= sharpness) return;
    sharpness = needed;
    const auto old = std::exchange(prints, {});
    for (const auto& [board, print] : old) Find(board);  // rather now than when a page turns
    PutToolsAway();
}

}
