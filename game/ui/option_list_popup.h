#pragma once

#include "engine/base/services.h"
#include "engine/scene/scene.h"
#include "game/ui/shows.h"

// A grid of buttons for texts that code brings: for developers, and wherever else one of many is chosen.
class OptionListPopup : public Screen {
public:
    struct Option {
        std::string text;
    };
    std::vector<Option> options;
    Signal<int, std::string> optionChosen;  // its place and its text

    static Ref<OptionListPopup> get_Instance() { return Service<Scene>().Find<OptionListPopup>(); }

    void Show(Vec2 position, Vec2 size, Vec2 cellSize, const std::vector<std::string>& texts);  // drops the old ones
    void AddOption(const std::string& text) { options.push_back({text}); }
    void Choose(int option);
};
