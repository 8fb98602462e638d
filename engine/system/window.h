#pragma once

#include "engine/base/services.h"

#include <glm/vec2.hpp>

#include <functional>
#include <string>

struct SDL_Window;
union SDL_Event;

// The window with its OpenGL 3.3 context, which is current on the main thread. Without a display it can still draw
// into framebuffers of its own; then nothing is shown.
class Window {
public:
    struct Settings {
        bool visible = true;
        glm::ivec2 size{0, 0};  // none: as large as the screen allows
        std::string icon = {};  // a PNG
    };
    explicit Window(const Settings& settings);  // throws when there is no display, or no OpenGL
    ~Window();

    glm::ivec2 Size() const;      // in pixels
    double FrameSeconds() const;  // how long its display shows a frame
    void Show();                  // the frame that was drawn
    bool KeepsFrame() const;      // what was shown can be drawn on
    void Hide();                  // for good, while the program still has something to do

    static void ShowMistake(const std::string& text);  // by the desktop, for want of a window

    // Tells Input and Application what the player did. The mouse is a finger. Waits while the window is minimised.
    void PassEvents();
    std::function<bool(const SDL_Event&)> takes;  // whoever hears of each event first, and may keep it
    std::function<bool()> mayClose;  // when the player closes it; false: he is asked something first. None: he may

private:
    friend class DeveloperLayer;
    void PassEvent(const SDL_Event& event, glm::vec2 size);
    void Close();
    SDL_Window* window;
    void* context;
    std::uint64_t resizedAt = 0;  // milliseconds
};
