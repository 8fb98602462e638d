#pragma once

#include "engine/picture/painter.h"
#include "engine/picture/room_photo.h"

#include <deque>

namespace Workshop {

constexpr std::string_view boardFolder = "boards/";

// Whole boards with all that stands on them, as pictures for the canvas: "boards/meadow" is what the camera of
// assets/prefabs/boards/meadow.json sees, without the table. The build has photographed them. One that has changed since
// is taken bit by bit while the game goes on.
class BoardPictures {
public:
    struct Print {
        Texture texture;
        glm::vec4 within;  // what it covers of the canvas, from the lower left: 0 to 1; the rest is empty
    };
    const Print* Find(const std::string& board);  // null: there is none, or not yet
    // A much larger window needs sharper ones. Whoever waits gets each board as soon as he asks for it.
    void BeginFrame(float pixelsPerCanvasUnit, bool waits);

private:
    struct Sitting {  // a board that is missing
        std::string board, name;
        std::unique_ptr<GameObject> world;
    };
    void Begin(const std::string& board);
    void Advance();
    bool Take(const Sitting& sitting);  // false: it is not complete yet
    std::unique_ptr<Print> Read(const std::string& bytes) const;

    struct Tools {  // what stands on boards is seldom on the screen otherwise
        Album album{2048};
        Painter painter{album};
        RoomPhoto roomPhoto{false};
    };
    std::unique_ptr<Tools> tools;  // while there is something to photograph, since they take much memory
    std::deque<Sitting> missing;
    const Recipes recipes;
    float sharpness = 1;  // pixels for a canvas unit
    bool waits = false;
    std::map<std::string, std::unique_ptr<Print>> prints;
};

}
