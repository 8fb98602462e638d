#pragma once

#include "engine/base/signal.h"
#include "engine/picture/board_pictures.h"
#include "engine/picture/look.h"

#include <optional>

// Draws a frame: the world as the main camera sees it, then whoever draws on top of it. The picture fills the window;
// the 720 x 1280 units of the canvas stand in its middle, as large as they fit. It exists only where there is an OpenGL
// context: what components do must not depend on it.
class Drawing {
public:
    explicit Drawing(glm::ivec2 windowSize);  // in pixels

    void Draw();                         // into the window, which shows it when it is told to
    bool DrawNews();                     // as Draw, but only what has changed since. Returns whether anything has
    void Forget() { shown = {}; }        // the window has lost its picture
    void Save(const std::string& file);  // a picture of what is to be seen now

    // See the functions of these names.
    float PreparePictures();
    void SetFineWorld(bool on);

    // The frame is in use: add to what is drawn.
    Signal<> onGround;  // the room, without anything that stands in it
    Signal<> onTop;     // the whole world

    float Scale() const;             // pixels for one canvas unit
    glm::vec4 CanvasToClip() const;  // clip position = canvas units from the lower left * xy + zw

    int photographs = 0;  // that a frame may take itself, which makes it slow

    Target frame;  // its size follows that of the window
    Workshop::Album album;
    Workshop::BoardPictures boards;
    Signal<Look&> onLook;      // before it is drawn: tell what you are about to add
    bool isPreparing = false;  // the photograph of a room that nobody has foreseen: until then, the last frame is shown
    bool keepsFrame = true;    // what was drawn last is still there; otherwise all of it is drawn anew

private:
    void FitCoarse();
    Workshop::RoomView ViewOf(const RoomLook& look) const;
    void DrawPart(const Look::Part& part, const Room* room);
    void DrawWorld(const Room* room);
    void PaintWorld(const Room* room);

    const Target& World() const { return coarse ? *coarse : frame; }  // where it is drawn

    bool isFine = true;
    std::optional<Framebuffer> coarse;  // for slow machines: the world with half the pixels
    Workshop::Painter painter{album};
    Workshop::RoomPhoto roomPhoto;
    std::vector<std::string> ahead;  // pictures that panels show, to be made before they open
    std::size_t prepared = 0;        // how many of those have been made
    Look shown;                      // what was drawn last
    glm::vec2 roomPlace{0};          // on the frame
};
