#pragma once

#include "engine/picture/room.h"
#include "engine/picture/subject.h"

#include <array>
#include <map>
#include <memory>

namespace Workshop {

constexpr std::string_view figureFolder = "figures/";

// All pictures of the world on one large texture, so that a frame can draw them with one call.
class Album {
public:
    struct Print {
        glm::vec4 uv{0};  // lower left, upper right
        View view{};      // what it shows, in units from the figure's foot
    };
    struct FigurePrint {
        Print figure, shadow;
    };

    explicit Album(int size = 4096) : wholeSize(size), texture(glm::ivec2(std::min(size, 1024))) {}

    // The figure at this heading and in this pose, or what comes nearest to it. Null: there is no photograph yet.
    const FigurePrint* FindFigure(const std::string& recipe, const std::string& pose, int heading);
    // "shots/orb" below assets/pictures, "icons/heart", or "figures/knight:attack@6": see FigureName. Null: there is none,
    // or not yet.
    const Print* Find(const std::string& path);

    void BeginFrame(int photographs);  // how many the frame may take itself, the others appear some frames later
    bool IsComplete() const { return isComplete; }  // all that this frame has asked for is there
    void BeginRoom(const Room& room);  // loads all that is in view, and lets go of what the last room needed
    void Grow();                       // to its whole size: takes a while, too, so the title does not wait for it

    unsigned edition = 0;  // grows whenever it begins anew, and other pictures take the places of the old ones
    const int wholeSize;   // of the texture
    Texture texture;
    const Recipes recipes;

private:
    struct Page {
        Page(const Recipes& recipes, const std::string& recipe, const std::string& pose)
            : subject(recipes, recipe, pose) {}
        const FigurePrint* Nearest(int heading) const;  // null: there is none at all

        Subject subject;
        std::array<std::unique_ptr<FigurePrint>, headings> prints;
    };
    struct Order {
        Page* page;
        int heading;
        std::future<Negative> negative;
    };
    Page& PageOf(const std::string& recipe, const std::string& pose);
    void Fill(Page& page, int heading);  // at once when the cache has it
    void Add(Page& page, int heading, const Photo& photo);
    std::unique_ptr<Print> Add(const Pixels& pixels, const View& view);  // null when the texture is full
    void Empty();

    Studio studio;
    std::map<std::string, Page> pages;
    std::map<std::string, std::unique_ptr<Print>> flats;
    std::optional<Order> order;                                // what another thread works on
    Page* sitting = nullptr;                                   // for whom
    int loads = 0, shots = 0;                                  // this frame may still load and take this many itself
    bool isSomeoneMissing = false, wasSomeoneMissing = false;  // in this frame, in the last one
    bool isComplete = true;                                    // and shows everybody from the right side
    glm::ivec2 nextPlace{0, 0};                                // on the texture, which fills row by row
    int rowHeight = 0;
    bool isFull = false;
};

}
