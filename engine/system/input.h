#pragma once

#include "engine/base/services.h"
#include "engine/scene/transform.h"

#include <set>
#include <string>

// The finger and the keys. The window feeds it, or a test.
class Input {
public:
    Vec2 position{0, 0};  // of the finger or the mouse, in canvas units, y up from the lower left
    bool touching = false;
    bool touchBegan = false;  // in this frame
    bool touchEnded = false;
    bool touchLost = false;         // it ended since the player can no longer be heard: he has clicked nothing
    Vec2 began{0, 0}, ended{0, 0};  // where it last did; in a long frame, the mouse has moved on since
    Vec2 wheel{0, 0};               // how many notches it turned in this frame: to the right, and up

    static bool IsDown(const std::string& key) { return Service<Input>().held.contains(key); }  // "Escape", "F11", "A"
    static bool WentDown(const std::string& key) { return Service<Input>().pressed.contains(key); }  // in this frame

    // For the one who feeds it.
    void Touch(Vec2 place, bool down);
    void Key(const std::string& key, bool down);
    void LetGo();     // of everything, since the player can no longer be heard
    void EndFrame();  // what began in this frame is old now

private:
    std::set<std::string> held;
    std::set<std::string> pressed;
};
