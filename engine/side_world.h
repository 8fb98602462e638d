#pragma once

#include <string>

class GameObject;

// A small world in front of the game, for a show that fills the screen. It has time, objects, tweens and touches of its own,
// and borrows all else. While it is there, only its frames run: whatever waits in the game waits on, to its last timer.
class SideWorld {
public:
    static GameObject& Open(const std::string& prefab);  // makes it the current world
    static void Close();                                 // between two frames; the game goes on. Nothing without one
    static bool IsOpen();
};
