#pragma once

#include "engine/picture/picture_cache.h"
#include "engine/picture/studio.h"

#include <array>
#include <map>
#include <memory>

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

    // The figure at this heading, or at the nearest one that there is a photograph of. Null: not yet.
    const FigurePrint* FindFigure(const std::string& recipe, const std::string& pose, int heading);
    // "shots/orb" below assets/pictures, "icons/heart", or "figures/knight:attack" as it faces the viewer. Null: there
    // is none, or not yet.
    const Print* Find(const std::string& path);

    // Takes the photographs that a figure cannot do without. That may take long: do it between rooms.
    void Prepare(const std::string& recipe, const std::string& pose = "");
    void BeginFrame(int photographs);  // how many the frame may take or load

    Texture texture{glm::ivec2(4096)};
    const Recipes recipes;

private:
    struct Subject {  // a figure in one of its poses
        std::string name;
        Model model;
        std::uint64_t hash = 0;          // of the model
        std::unique_ptr<Sitter> sitter;  // once it is needed
        std::array<std::unique_ptr<FigurePrint>, headings> prints;
    };
    static std::string NameOf(const Subject& subject, int heading);  // in the cache
    Subject& FindSubject(const std::string& recipe, const std::string& pose);
    bool Load(Subject& subject, int heading);  // returns whether there is a print
    void Take(Subject& subject, int heading);
    void Add(Subject& subject, int heading, const Photo& photo);
    Print Add(const Pixels& pixels, const View& view);

    Studio studio;
    PictureCache cache;
    std::map<std::string, Subject> subjects;
    std::map<std::string, std::unique_ptr<Print>> flats;
    int allowed = 0;
    glm::ivec2 nextPlace{0, 0};  // on the texture, which fills row by row
    int rowHeight = 0;
    bool isFull = false;
};
