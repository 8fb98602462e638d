#include "engine/picture/drawing.h"
#include "engine/base/assets.h"
#include "engine/physics/between_steps.h"
#include "engine/picture/picture.h"
#include "engine/picture/picture_cache.h"
#include "engine/picture/pictures.h"
#include "engine/scene/scene.h"

#include <filesystem>

using namespace Workshop;

namespace fs = std::filesystem;

constexpr glm::vec4 tableColor{0.33f, 0.21f, 0.16f, 1};  // around the board, and where there is none

namespace {
struct Current {  // there may be none
    Drawing* drawing = nullptr;
};
}

Drawing::Drawing(glm::ivec2 windowSize) : frame(windowSize) {
    OnDemand<Current>().drawing = this;
    // The programs are translated when they first draw, which may take half a second. Nobody waits for a frame yet.
    roomPhoto.TryProgram();
    painter.TryAll(frame);
}

void Drawing::Draw() {
    do {
        Forget();
        DrawNews();
    } while (isPreparing);
}

bool Drawing::DrawNews() {
    isPreparing = false;
    const BetweenSteps evenly;
    album.BeginFrame(photographs);
    boards.BeginFrame(Scale(), photographs > 0);
    const Ref<Camera> camera = Scene::Find<Camera>();
    const Ref<Room> there = Scene::Find<Room>();
    const Room* room = camera && there && there->IsActive() ? there.Get() : nullptr;
    FitCoarse();
    const float share = static_cast<float>(World().size.x) / static_cast<float>(frame.size.x);
    if (camera) painter.Begin(*camera, share * Scale() * camera->CanvasUnits());
    if (room && photographs == 0 && !roomPhoto.Prepare(ViewOf(*room), album.recipes)) {
        isPreparing = true;
        return false;
    }
    if (camera) PaintWorld(room);

    Look look;
    look.Begin(frame.size, album.edition + (room ? HashBytes(&roomPlace, sizeof roomPlace) : 0));
    if (camera) painter.AddTo(look, World().size);
    onLook.Send(look);
    std::vector<Look::Part> changes = look.ChangesSince(shown);
    shown = look;
    if (!changes.empty() && !keepsFrame) changes = {{{0, 0}, frame.size}};
    for (const Look::Part& part : changes) DrawPart(part, room);
    DrawWithin();
    return !changes.empty();
}

void Drawing::FitCoarse() {
    const glm::ivec2 size(glm::vec2(frame.size) * glm::sqrt(0.5f));
    if (isFine) coarse.reset();
    else if (!coarse || coarse->size != size) coarse.emplace(size), Forget();
}

void Drawing::DrawPart(const Look::Part& part, const Room* room) {
    if (coarse) {  // and what its edges mix with
        const glm::ivec2 low = part.low * coarse->size / frame.size - 1;
        DrawWithin(low, part.high * coarse->size / frame.size + 2 - low);
        DrawWorld(room);
    }
    DrawWithin(part.low, part.high - part.low);
    if (coarse) coarse->CopyTo(frame, {0, 0}, frame.size);
    else DrawWorld(room);
    frame.Use();
    onTop.Send();
}

void Drawing::DrawWorld(const Room* room) {
    const Target& world = World();
    if (!room || !roomPhoto.Covers(world.size, roomPlace)) world.Clear(tableColor);
    if (room) roomPhoto.CopyTo(world, roomPlace);
    if (!Scene::Find<Camera>()) return;
    world.Use();
    if (!room) painter.DrawStill(world.size, painter.middle);
    onGround.Send();
    painter.Draw(world.size);
}

void Drawing::Save(const std::string& file) {
    Draw();
    SavePng(file, frame.Read());
}

RoomView Drawing::ViewOf(const RoomLook& look) const { return {look, painter.pixelsPerUnit, World().size}; }

void Drawing::PaintWorld(const Room* room) {
    if (room) {
        if (roomPhoto.Update(ViewOf(*room), album.recipes)) album.BeginRoom(*room), Forget();
        else if (room->next) roomPhoto.Foresee(ViewOf(*room->next), album.recipes);
        roomPlace = painter.Place(room->transform.Position()) - painter.middle;
        roomPhoto.PaintRest(*room, painter);
    }
    for (const Ref<Renderer>& each : Service<Scene>().root.GetAllInChildren<Renderer>(false))
        if (each->IsActive()) Guard(each.Get(), "Paint", [&] { each->Paint(painter); });
    if (room) roomPhoto.AddStill(painter, roomPlace);
}

float Drawing::Scale() const {
    const glm::vec2 size(frame.size);
    return std::min(size.x / Camera::canvasSize.x, size.y / Camera::canvasSize.y);
}

glm::vec4 Drawing::CanvasToClip() const {
    const glm::vec2 scale = 2 * Scale() / glm::vec2(frame.size);
    return {scale, -scale * Camera::canvasSize / 2.0f};
}

PicturePart FindPicture(const std::string& path) {
    Drawing& drawing = Service<Drawing>();
    if (path.starts_with(boardFolder)) {
        const BoardPictures::Print* print = drawing.boards.Find(path);
        return print ? PicturePart{&print->texture, {0, 1, 1, 0}, Camera::canvasSize, print->within} : PicturePart{};
    }
    const Album::Print* print = drawing.album.Find(path);
    if (!print) return {};
    const View& view = print->view;
    return {.texture = &drawing.album.texture, .uv = print->uv, .size = view.high - view.low, .low = view.low};
}

void PreparePicture(const std::string& path) {
    Drawing* drawing = OnDemand<Current>().drawing;
    if (!drawing) return;
    drawing->album.BeginFrame(drawing->photographs);
    FindPicture(path);
}

void Drawing::SetFineWorld(bool on) { isFine = painter.hasShadows = on; }

void SetFineWorld(bool on) {
    if (Drawing* drawing = OnDemand<Current>().drawing) drawing->SetFineWorld(on);
}

static std::vector<std::string> PicturesOfPanels() {
    std::vector<std::string> all;
    for (const auto& [folder, name] : {std::pair("prefabs/boards", "boards/"), {"figures/pieces", "figures/pieces/"}})
        for (const fs::path& file : fs::directory_iterator(Service<Assets>().Path(folder)))
            all.push_back(name + file.stem().string());
    return all;
}

float Drawing::PreparePictures() {
    if (ahead.empty()) ahead = PicturesOfPanels();
    album.Grow();
    for (int effort = 0; effort < 4 && prepared < ahead.size(); ++prepared) {
        album.BeginFrame(photographs);
        FindPicture(ahead[prepared]);
        effort += ahead[prepared].starts_with(boardFolder) ? 4 : 1;
    }
    return static_cast<float>(prepared) / static_cast<float>(ahead.size());
}

float PreparePictures() {
    Drawing* drawing = OnDemand<Current>().drawing;
    return drawing ? drawing->PreparePictures() : 1;
}

glm::vec2 VisibleSize() {
    const Drawing* drawing = OnDemand<Current>().drawing;
    return drawing ? glm::vec2(drawing->frame.size) / drawing->Scale() : Camera::canvasSize;
}

float VisibleScale() {
    const Drawing* drawing = OnDemand<Current>().drawing;
    return drawing ? drawing->Scale() : 1;
}
