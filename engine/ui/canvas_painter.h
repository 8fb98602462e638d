#pragma once

#include "engine/picture/drawing.h"
#include "engine/picture/glyphs.h"
#include "engine/ui/interface.h"

#include <glm/vec4.hpp>

// Draws all canvases on top of the world, and those on its ground below what stands there. Graphics add what they consist
// of, and whatever can go in one call does: what touches nothing that came in between joins an earlier call.
class CanvasPainter {
public:
    explicit CanvasPainter(Drawing& drawing);

    // For Graphic::Paint. Boxes lie on the plane of the graphic.
    using Corners = RectTransform::Corners;
    void Draw(const Placed& at, const Corners& box, const Shape& shape, float sweep = 1);  // sweep: of a full turn
    struct Ink {
        Color color;
        float outline = 0;  // units
        Color outlineColor = {};
        float bolder = 0;  // units
    };
    void DrawLetter(const Placed& at, Vec2 start, float size, char32_t letter, const Ink& ink);
    void DrawIcon(const Placed& at, const Corners& box, const std::string& name, const Ink& ink, bool flipX);
    void DrawTriangle(const Placed& at, Vec2 tip, Vec2 left, Vec2 right, Color color);  // smooth on the tip's far side
    void DrawPicture(const Placed& at, const Corners& box, const Texture& texture, glm::vec4 part, Color color);

private:
    struct Stamp {  // what the card gets for one rectangle
        glm::vec4 box, plane, clip, values[8];
    };
    enum Kind { Shapes, Inside, Triangle, Glyph, Picture, Print };
    struct Batch {
        Kind kind;
        const Texture* texture;
        bool onGround;
        Corners covers;
        std::vector<Stamp> stamps;
    };
    struct Spot {  // of a letter or icon in the texture
        glm::vec4 part;
        Vec2 min, max;  // em
    };
    void TryAll();
    void Gather(Look& look);
    void PaintAll();
    void DrawAll(bool onGround);
    void DrawAhead();
    void Add(Kind kind, const Texture* texture, const Placed& at, const Corners& box, float margin,
             std::initializer_list<glm::vec4> values);
    void DrawGlyph(const Placed& at, const Corners& box, const Spot& spot, float unitsPerPixel, const Ink& ink);
    const Spot& FindLetter(char32_t letter);
    Spot Keep(const DistanceField& field, Vec2 min, Vec2 max);

    Drawing& drawing;
    Program programs[6];  // by Kind
    Rectangles rectangles;
    std::vector<Batch> batches;
    Look* look = nullptr;  // of the frame that is being gathered

    Texture glyphs;
    std::unordered_map<char32_t, Spot> letters;
    std::unordered_map<std::string, Spot> icons;
    glm::ivec2 free{1, 1};  // where the next glyph goes
    int rowHeight = 0;      // of the row of glyphs that is being filled
    bool isSheetNew = false;
};
