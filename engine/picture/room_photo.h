#pragma once

#include "engine/picture/gpu.h"
#include "engine/picture/recipe.h"
#include "engine/picture/room.h"
#include "engine/picture/surface.h"

namespace Workshop {

class Painter;
struct RoomModel;

// The photograph of a room. With its table, it is larger than what the camera sees at once; without, only the board's
// shadow is left of that.
class RoomPhoto {
public:
    explicit RoomPhoto(bool hasTable = true);

    // Takes a new one if the room has changed. Returns whether it did.
    bool Update(const Room& room, const Recipes& recipes, float pixelsPerUnit, glm::ivec2 frameSize);
    // `origin` is where the frame shows the room's place, in pixels from the frame's middle.
    bool Covers(glm::ivec2 frameSize, glm::ivec2 origin) const;
    void CopyTo(const Target& frame, glm::ivec2 origin) const;
    void PaintRest(const Room& room, Painter& painter) const;  // what is not on the photograph: prints and doors

private:
    void Take(const Room& room, const Recipes& recipes, float pixelsPerUnit, glm::ivec2 frameSize);
    void SetFloor(const RoomModel& model) const;

    const bool hasTable;
    Program surface;
    RoomTheme theme;
    std::string shown;  // what the photograph was taken of
    std::unique_ptr<Framebuffer> picture;
    glm::ivec2 corner{0, 0};  // its lower left, in pixels from the room's place
};

}
