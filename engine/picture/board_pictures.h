#pragma once

#include "engine/picture/painter.h"
#include "engine/picture/room_photo.h"

namespace Workshop {

constexpr std::string_view boardFolder = "boards/";

// Whole boards with all that stands on them, as pictures for the canvas: "boards/meadow" is what the camera of
// assets/prefabs/boards/meadow.json sees, without the table. To photograph one takes a third of a second, to load it
// again a hundredth, so they are prepared before anybody turns a page.
class BoardPictures {
public:
    struct Print {
        Texture texture;
        glm::vec4 within;  // what it covers of the canvas, from the lower left: 0 to 1; the rest is empty
    };
    const Print* Find(const std::string& board);  // null: there is none
    void FitTo(float pixelsPerCanvasUnit);        // a much larger window needs sharper ones
    void PutToolsAway() { tools = nullptr; }      // they take much memory

private:
    std::unique_ptr<Print> Develop(const std::string& board);
    Pixels Take(const GameObject& world);  // the whole canvas

    struct Tools {  // what stands on boards is seldom on the screen otherwise
        Album album{2048};
        Painter painter{album};
        RoomPhoto roomPhoto{false};
    };
    std::unique_ptr<Tools> tools;  // while there is something to photograph
    const Recipes recipes;
    float sharpness = 1;  // pixels for a canvas unit
    std::map<std::string, std::unique_ptr<Print>> prints;
};

}
