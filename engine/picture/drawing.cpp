#include "engine/picture/drawing.h"
#include "engine/physics/between_steps.h"
#include "engine/picture/picture.h"
#include "engine/picture/pictures.h"
#include "engine/scene/scene.h"

Drawing::Drawing(glm::ivec2 size) { SetSize(size); }

void Drawing::SetSize(glm::ivec2 size) {
    if (!frame || frame->picture.size != size) frame = std::make_unique<Framebuffer>(glm::max(size, 1));
}

void Drawing::Draw() {
    const BetweenSteps evenly;
    frame->Clear({0.33f, 0.21f, 0.16f, 1});
    album.BeginFrame(photographs);
    if (const Ref<Camera> camera = Scene::Find<Camera>()) DrawWorld(*camera);
    onTop.Send();
}

void Drawing::DrawWorld(const Camera& camera) {
    painter.Begin(camera, Scale() * camera.CanvasUnits());
    if (const Ref<Room> room = Scene::Find<Room>(); room && room->IsActive()) DrawRoom(*room);
    for (const Ref<Renderer>& each : Service<Scene>().root.GetAllInChildren<Renderer>(false))
        if (each->IsActive()) Guard(each.Get(), "Paint", [&] { each->Paint(painter); });
    frame->Use();  // a photograph may have been taken meanwhile
    painter.Draw(frame->picture.size);
}

void Drawing::DrawRoom(const Room& room) {
    if (roomPhoto.Update(room, album.recipes, painter.pixelsPerUnit, frame->picture.size)) {
        for (const std::string& figure : room.figures) album.Prepare(figure);
        album.BeginFrame(1000);  // the game stands still anyway
    }
    roomPhoto.CopyTo(*frame, painter.Place(room.transform.Position()));
    frame->Use();
    roomPhoto.PaintRest(room, painter);
}

float Drawing::Scale() const {
    const glm::vec2 size(frame->picture.size);
    return std::min(size.x / Camera::canvasSize.x, size.y / Camera::canvasSize.y);
}

glm::vec4 Drawing::CanvasToClip() const {
    const glm::vec2 scale = 2 * Scale() / glm::vec2(frame->picture.size);
    return {scale, -scale * Camera::canvasSize / 2.0f};
}

PicturePart FindPicture(const std::string& path) {
    Album& album = Service<Drawing>().album;
    const Album::Print* print = album.Find(path);
    if (!print) return {};
    return {&album.texture, print->uv, print->view.high - print->view.low};
}

glm::vec2 PictureSize(const std::string& path) {
    glm::vec2 units(1);
    if (path.starts_with(figureFolder)) {
        const auto [recipe, pose] = SplitPose(path.substr(figureFolder.size()));
        const View view = ViewOf(Recipes().Build(recipe, pose), 0);
        units = view.high - view.low;
    }
    return units * photoScale / 2.0f;
}
