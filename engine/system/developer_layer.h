#pragma once

#include <functional>

class Window;

// Windows for developers, drawn with Dear ImGui over everything else. What they do with mouse and keys, the game does not
// hear.
class DeveloperLayer {
public:
    explicit DeveloperLayer(Window& window);
    ~DeveloperLayer();

    void Draw(const std::function<void()>& windows);  // after the frame, before it is shown

private:
    Window& window;
};
