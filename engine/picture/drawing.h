#pragma once

#include "engine/base/signal.h"
#include "engine/picture/painter.h"
#include "engine/picture/room_photo.h"

// Draws a frame: the world as the main camera sees it, then whoever draws on top of it. The picture fills the window;
// the 720 x 1280 units of the canvas stand in its middle, as large as they fit. It exists only where there is an OpenGL
// context: what components do must not depend on it.
class Drawing {
public:
    explicit Drawing(glm::ivec2 size);  // in pixels

    void SetSize(glm::ivec2 size);  // when the window has changed
    void Draw();                    // into `frame`; to see it: frame->CopyToWindow

    Signal<> onTop;  // the world is drawn, `frame` is in use: add to it

    float Scale() const;             // pixels for one canvas unit
    glm::vec4 CanvasToClip() const;  // clip position = canvas units from the lower left * xy + zw

    int photographs = 1;  // that a frame may take; more make it slow

    std::unique_ptr<Framebuffer> frame;
    Album album;

private:
    void DrawWorld(const Camera& camera);
    void DrawRoom(const Room& room);

    Painter painter{album};
    RoomPhoto roomPhoto;
};
