#pragma once

#include "game/ui/shows.h"

// A sheet that comes up from below when its object is switched on, over a page that grows dim, and goes with the page.
// "Shade" and "Sheet" are its children.
class SlidingSheet : public Screen {
public:
    void OnEnable() override { SlideTo(true); }
    void OnDisable() override;

    void SlideTo(bool show, std::function<void()> then = {});  // neither, if it is so already
    void Close();

private:
    bool shown = false;
    std::optional<float> height;  // of its place
};
