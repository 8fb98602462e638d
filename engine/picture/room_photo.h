#pragma once

#include "engine/picture/room_shot.h"

namespace Workshop {

class Painter;

// The photograph of the room that is seen, and that of the next one.
class RoomPhoto {
public:
    explicit RoomPhoto(bool hasTable = true) : hasTable(hasTable) {}  // see RoomShot

    void TryProgram() const { RoomShot::Try(surface); }

    // Takes some pieces of what is to be seen now, so that no frame takes long. True when nothing is missing for Update.
    bool Prepare(const RoomView& view, const Recipes& recipes);
    // Takes a new one if the room has changed. Returns whether it did.
    bool Update(const RoomView& view, const Recipes& recipes);
    // Takes the next piece of what will be seen. Returns whether there was one.
    bool Foresee(const RoomView& view, const Recipes& recipes);
    void AddStill(Painter& painter, glm::ivec2 origin);  // after all has been painted: what never moves
    // `origin` is where the frame shows the room's place, in pixels from the frame's middle.
    bool Covers(glm::ivec2 frameSize, glm::ivec2 origin) const;
    void CopyTo(const Target& frame, glm::ivec2 origin) const;
    void PaintRest(const Room& room, Painter& painter) const;  // prints, doors and spare pieces

private:
    void PaintSpare(const Room& room, Painter& painter) const;
    void Begin(const RoomView& view, const Recipes& recipes);  // `next`

    const bool hasTable;
    const Program surface = RoomShot::MakeProgram();
    UnusedPictures unused;
    std::unique_ptr<RoomShot> shown, next;
    std::unique_ptr<Framebuffer> whole;  // the one that is shown, with what never moves
    std::uint64_t stillLook = 0;         // of what is on it
};

}
