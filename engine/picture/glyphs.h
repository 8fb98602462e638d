#pragma once

#include "engine/base/ordered_map.h"
#include "engine/base/services.h"
#include "engine/picture/outline.h"

#include <glm/vec2.hpp>

#include <memory>
#include <string>

constexpr std::string_view iconFolder = "icons/";  // what pictures of icons begin with

// The letters of the installed fonts and the icons of the installed icon package. Sizes are in em: shares of the size
// of the text. Nothing here needs a window.
class Glyphs {
public:
    Glyphs();
    ~Glyphs();

    struct Font {  // a row of look/fonts.json; a letter comes from the first one that has it
        std::string file;
        float thicker = 0;  // em
    };
    struct Letter {
        const Font* font;
        float advance;
        bool blank;
    };
    const Letter& Find(char32_t letter);
    float Kerning(char32_t left, char32_t right);

    // What is drawn, and where it lies, seen from the start of the letter on its line.
    struct Drawing {
        DistanceField field;
        glm::vec2 min, max;
    };
    Drawing Draw(char32_t letter);
    DistanceField DrawIcon(const std::string& name);  // "acorn"; a square stands in for a missing one

    std::string ahead;  // texts that will be shown: whoever draws letters does some of theirs in every frame

    static constexpr int letterSize = 56;    // pixels for one em in their distance fields
    static constexpr int iconSize = 88;      // pixels of an icon's distance field, borders included
    static constexpr float capitals = 0.7f;  // height of capital letters, in ems

private:
    struct Face;
    struct Library;
    Face* FaceOf(char32_t letter);
    void FindIcons();
    std::string FindPath(const std::string& icon) const;  // of SVG; empty when there is no such icon

    std::unique_ptr<Library> library;
    std::vector<std::unique_ptr<Face>> faces;
    std::unordered_map<char32_t, Letter> letters;
    std::unordered_map<std::string, std::streamoff> icons;  // where the package tells about each
};
