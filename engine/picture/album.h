#pragma once

#include "engine/picture/picture_cache.h"
#include "engine/picture/room.h"
#include "engine/picture/studio.h"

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

    void BeginFrame(int photographs);  // how many the frame may take
    void BeginRoom(const Room& room);  // takes long, and lets go of what the last room needed
    void Grow();                       // to its whole size: takes a while, too, so the title does not wait for it

    const int wholeSize;  // of the texture
    Texture texture;
    const Recipes recipes;

private:
    struct Subject {  // a figure in one of its poses
        std::string recipe, pose;
        std::uint64_t hash = 0;          // of its model
        std::optional<Model> model;      // until its sitter has it
        std::unique_ptr<Sitter> sitter;  // takes some megabytes, so each room starts without any
        std::array<std::unique_ptr<FigurePrint>, headings> prints;
    };
    static std::string NameOf(const Subject& subject, int heading);  // in the cache
    Subject& FindSubject(const std::string& recipe, const std::string& pose);
    static const FigurePrint* FindNearest(const Subject& subject, int heading);  // null: there is none at all
    void Prepare(const std::string& recipe);
    bool Load(Subject& subject, int heading);  // returns whether there is a print
    void Take(Subject& subject, int heading);
    void Add(Subject& subject, int heading, const Photo& photo);
    std::unique_ptr<Print> Add(const Pixels& pixels, const View& view);  // null when the texture is full
    void Empty();

    Studio studio;
    PictureCache cache;
    std::map<std::string, Subject> subjects;
    std::map<std::string, std::unique_ptr<Print>> flats;
    int allowed = 0;                                           // this frame may still take or load so much
    bool isSomeoneMissing = false, wasSomeoneMissing = false;  // in this frame, in the last one
    glm::ivec2 nextPlace{0, 0};                                // on the texture, which fills row by row
    int rowHeight = 0;
    bool isFull = false;
};

}
