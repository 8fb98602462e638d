#pragma once

#include "framework/brindlekit.h"
#include "game/ui/shows.h"

// A small ad somewhere in the game: one figure, one line. It stays in every scene until somebody hides it.
class AdBanner : public Screen {
public:
    int number = 1;  // of the ShowRow
    std::string figure = "squire";

    void Show(const Brindlekit::Rectangle& frame, std::function<void()> whenTapped);
    void Tap();
    void Close();  // by the player: the library wouldn't know of Hide, and bring it back in a window of another size
    void Hide();

private:
    std::function<void()> tapped;
};
