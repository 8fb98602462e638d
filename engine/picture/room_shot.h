#pragma once

#include "engine/picture/gpu.h"
#include "engine/picture/recipe.h"
#include "engine/picture/room.h"

#include <memory>

namespace Workshop {

// What a photograph is taken of, and for which frames.
struct RoomView {
    RoomLook look;
    float pixelsPerUnit;
    glm::ivec2 frameSize;

    bool operator==(const RoomView&) const = default;
};

// Pictures of rooms that are not needed any more, for the next ones to be drawn into: to get a new one of that size from
// the graphics card takes a whole frame.
class UnusedPictures {
public:
    std::unique_ptr<Framebuffer> Take(glm::ivec2 size);
    void Return(std::unique_ptr<Framebuffer> picture);  // there may be none

private:
    std::vector<std::unique_ptr<Framebuffer>> all;
};

// The photograph of a room. It is taken in pieces of some milliseconds, so that it can be made while another room is played.
class RoomShot {
public:
    // With its table, it is larger than what the camera sees at once; without, only the board's shadow is left of that.
    RoomShot(const RoomView& view, const Recipes& recipes, const Program& surface, bool hasTable,
             UnusedPictures& unused);
    ~RoomShot();

    static Program MakeProgram();             // the surface
    static void Try(const Program& surface);  // it is translated when it first draws, which takes long

    bool Advance(int cores = 1);  // takes the next piece; false: it is complete

    const RoomView view;
    RoomTheme theme;
    std::unique_ptr<Framebuffer> picture;
    glm::ivec2 corner{0, 0};  // its lower left, in pixels from the room's place

private:
    struct Scenery;  // what it is taken of
    void SetUp();
    void TakeStrip();
    void DrawTable(glm::ivec2 low, glm::ivec2 high) const;
    void DrawBoard(glm::ivec2 low, glm::ivec2 high) const;
    void Draw(const Mesh& mesh, glm::ivec2 low, glm::ivec2 high) const;

    const Program& surface;
    const bool hasTable;
    std::unique_ptr<Scenery> scenery;            // until it is complete
    glm::ivec2 end{0, 0};                        // its upper right
    glm::ivec2 boardLow{0, 0}, boardHigh{0, 0};  // what has fine edges
    int strip = 0;                               // the lower end of the next one
};

}
