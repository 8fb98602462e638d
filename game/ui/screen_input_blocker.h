#pragma once

#include <functional>

class GameObject;

// Takes all touches for a moment before something opens by itself, so that no thumb is already on its way to a button.
struct ScreenInputBlocker {
    static void Show(std::function<void()> action, float delay);  // seconds, also while the game stands still
    static void GuardPanel(GameObject& panel, float delay);  // only while it is open: then the thumb may steer again
};
