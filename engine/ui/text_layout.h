#pragma once

#include "engine/ui/ui.h"

#include <optional>

// Where each letter of a text stands. Working it out costs far more than drawing, so a Text keeps it while nothing
// that it depends on changes.
struct TextLayout {
    static constexpr float bolder = 0.02f;  // em that <b> adds to each side of a stroke

    struct Letter {
        char32_t code;
        std::size_t at;  // in the text
        int line;
        float size;
        Vec2 place;  // its start on the line that the letters stand on, seen from the pivot
        float advance;
        bool bold;
        std::optional<Color> color;  // from a tag
    };
    struct Line {
        std::size_t first;    // of its letters
        float width, height;  // height: from line to line
    };
    std::vector<Letter> letters;
    std::vector<Line> lines;
    Vec2 size{0, 0};  // what the text needs

    // With `width` 0 the lines may be as long as they like.
    TextLayout(const Text& text, float fontSize, float width);
    void Place(const Text& text, Vec2 box, Vec2 pivot);

private:
    void Measure(const Text& text);
};
