#include "engine/picture/room_photo.h"
#include "engine/picture/painter.h"

#include <glm/common.hpp>

#include <chrono>

namespace Workshop {

using glm::vec2;
using glm::vec4;

void RoomPhoto::Begin(const RoomView& view, const Recipes& recipes) {
    if (next) unused.Return(std::move(next->picture));
    next = std::make_unique<RoomShot>(view, recipes, surface, hasTable, unused);
}

bool RoomPhoto::Update(const RoomView& view, const Recipes& recipes) {
    if (shown && shown->view == view) return false;
    if (!next || next->view != view) Begin(view, recipes);
    while (next->Advance(8)) {
    }
    if (shown) unused.Return(std::move(shown->picture));
    unused.Return(std::move(whole));
    shown = std::move(next);
    return true;
}

bool RoomPhoto::Prepare(const RoomView& view, const Recipes& recipes) {
    if (shown && shown->view == view) return true;
    if (!next || next->view != view) Begin(view, recipes);
    constexpr std::chrono::milliseconds partOfFrame{12};
    const auto start = std::chrono::steady_clock::now();
    while (next->Advance(8))
        if (std::chrono::steady_clock::now() - start > partOfFrame) return false;
    return true;
}

bool RoomPhoto::Foresee(const RoomView& view, const Recipes& recipes) {
    if (shown && shown->view == view) return false;  // many rooms look the same
    if (next && next->view == view) return next->Advance();
    Begin(view, recipes);
    return true;
}

void RoomPhoto::AddStill(Painter& painter, glm::ivec2 origin) {
    const std::uint64_t look = painter.StillLook();
    if (whole && stillLook == look) return;
    stillLook = look;
    const Framebuffer& bare = *shown->picture;
    if (!whole) whole = unused.Take(bare.size);
    bare.CopyTo(*whole, {0, 0}, bare.size);
    whole->Use();
    painter.DrawStill(bare.size, painter.middle + vec2(origin + shown->corner) + vec2(bare.size) / 2.0f);
}

bool RoomPhoto::Covers(glm::ivec2 frameSize, glm::ivec2 origin) const {
    const glm::ivec2 low = frameSize / 2 + origin + shown->corner, high = low + shown->picture->size;
    return glm::all(glm::lessThanEqual(low, glm::ivec2(0))) && glm::all(glm::greaterThanEqual(high, frameSize));
}

void RoomPhoto::CopyTo(const Target& frame, glm::ivec2 origin) const {
    const Framebuffer& picture = whole ? *whole : *shown->picture;
    picture.CopyTo(frame, frame.size / 2 + origin + shown->corner, picture.size);
}

void RoomPhoto::PaintSpare(const Room& room, Painter& painter) const {
    if (room.cells.empty()) return;  // a table without a board
    constexpr vec4 farFromLamp{0.66f, 0.63f, 0.68f, 1};
    const float edge = static_cast<float>(room.cells[0].size()) * Room::cellSize.x / 2;
    for (const SparePiece& each : shown->theme.spare) {
        const float x = each.place.x + std::copysign(edge, each.place.x), pixels = x * painter.pixelsPerUnit;
        if (pixels < shown->corner.x || pixels > shown->corner.x + shown->picture->size.x) continue;
        const FigureName name = SplitFigure(each.figure.substr(figureFolder.size()));
        const auto* prints = painter.album.FindFigure(name.recipe, name.pose, name.heading);
        if (!prints) continue;
        const vec2 place = painter.Place(room.transform.Position() + Vec3(x, tableHeight, each.place.y));
        const vec2 scale(each.size * painter.pixelsPerUnit);
        painter.Add(Painter::Layer::StillShadows, Painter::MakeQuad(prints->shadow, place, scale));
        Painter::Quad quad = Painter::MakeQuad(prints->figure, place, scale);
        quad.color = quad.upperColor = farFromLamp;
        painter.Add(Painter::Layer::Still, quad, each.place.y);
    }
}

void RoomPhoto::PaintRest(const Room& room, Painter& painter) const {
    PaintSpare(room, painter);
    const Vec3 place = room.transform.Position();
    const int rows = static_cast<int>(room.cells.size());
    if (const Album::Print* print = shown->theme.print.empty() ? nullptr : painter.album.Find(shown->theme.print))
        for (int row = 1; row < rows; row += 3) {
            const std::string& cells = room.cells[static_cast<std::size_t>(rows - 1 - row)];
            const int column = row * 7 % 13;  // looks like chance, and is the same every time
            if (column >= static_cast<int>(cells.size()) || cells[static_cast<std::size_t>(column)] != '.') continue;
            const float x = static_cast<float>(column) - static_cast<float>(cells.size() - 1) / 2;
            const vec2 at = painter.Place(place + Vec3(x, 0, static_cast<float>(row)) *
                                                      Vec3(Room::cellSize.x, 0, Room::cellSize.y));
            Painter::Quad quad = Painter::MakeQuad(*print, at, vec2(painter.pixelsPerUnit * 1.3f));
            quad.color = quad.upperColor = ToVector(shown->theme.printColor);
            painter.Add(Painter::Layer::Prints, quad);
        }

    const auto* doors =
        room.hasGate && rows > 0 && room.gateOpen < 1 ? painter.album.FindFigure("gate_doors", "", 0) : nullptr;
    if (!doors) return;
    const Vec3 at = place + Vec3(0, 0, (static_cast<float>(rows) - 0.5f) * Room::cellSize.y + 0.4f);
    Album::Print above = doors->figure;  // the ground
    above.uv.y = glm::mix(above.uv.y, above.uv.w, room.gateOpen);
    above.view.high.y = glm::mix(above.view.high.y, above.view.low.y, room.gateOpen);
    Painter::Quad quad = Painter::MakeQuad(above, painter.Place(at), vec2(painter.pixelsPerUnit));
    quad.color = quad.upperColor = vec4(std::min(1.0f, 5 * (1 - room.gateOpen)));  // or a thin line would stay
    painter.Add(Painter::Layer::Standing, quad, at.z);
}

}
