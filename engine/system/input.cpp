#include "engine/system/input.h"

void Input::Touch(Vec2 place, bool down) {
    position = place;
    if (down && !touching) touchBegan = true, began = place;
    if (!down && touching) touchEnded = true, ended = place;
    touching = down;
}

void Input::Key(const std::string& key, bool down) {
    if (!down) held.erase(key);
    else if (held.insert(key).second) pressed.insert(key);
}

void Input::LetGo() {
    touchLost |= touching;
    Touch(position, false);
    held.clear();
}

void Input::EndFrame() {
    touchBegan = touchEnded = touchLost = false;
    wheel = {0, 0};
    pressed.clear();
}
