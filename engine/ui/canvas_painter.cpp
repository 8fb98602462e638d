#include "engine/ui/canvas_painter.h"
#include "engine/base/log.h"
#include "engine/base/utf8.h"
#include "engine/ui/text_layout.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>

using glm::vec4;

// All rectangles come like this; `values` differ by program. `at` is seen from the middle of the rectangle, y up.
static const std::string vertexCode = R"(
layout(location = 0) in vec4 box;    // middle on the canvas, half size on the plane
layout(location = 1) in vec4 plane;  // its right and its up on the canvas
layout(location = 2) in vec4 clip;
layout(location = 3) in vec4 values[8];
uniform vec4 toClipSpace;
uniform float pixels;  // for a canvas unit
out vec2 at;
flat out vec4 v[8];
flat out float scale;  // pixels for a unit of the plane

void main() {
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2. - 1.;
    vec2 way = mat2(plane.xy, plane.zw) * (corner * box.zw);
    way = clamp(box.xy + way, clip.xy, clip.zw) - box.xy;
    at = inverse(mat2(plane.xy, plane.zw)) * way;
    v = values;
    scale = sqrt(abs(determinant(mat2(plane.xy, plane.zw)))) * pixels;
    gl_Position = vec4((box.xy + way) * toClipSpace.xy + toClipSpace.zw, 0., 1.);
})";

static const std::string fragmentHead = R"(
in vec2 at;
flat in vec4 v[8];
flat in float scale;
out vec4 color;
uniform sampler2D picture;
vec4 over(vec4 front, vec4 layer, float share) {  // adds a layer below
    return front + layer * share * (1. - front.a);
}
vec4 paint();
void main() { color = paint() * v[7].x; }  // how much of it shows
)";

static const std::string shapeCode = fragmentHead + R"(
float card(vec2 p, vec2 half_, float radius) {
    vec2 q = abs(p) - half_ + radius;
    return length(max(q, 0.)) + min(max(q.x, q.y), 0.) - radius;
}
vec4 paint() {  // v: top, bottom, border, edge, shadow; radius, border, thickness, shadow; half size, shine, sweep; its end
    vec2 size = v[6].xy;
    float radius = v[5].x, border = v[5].y, thickness = v[5].z, shadow = v[5].w;
    float face = card(at, size, radius);
    vec4 fill = mix(v[1], v[0], clamp(.5 + .5 * at.y / size.y, 0., 1.));
    if (border > 0.) fill = mix(fill, v[2], clamp((face + border) * scale + .5, 0., 1.));
    if (v[6].z > 0. && at.y > 0.) {
        float below = card(at + vec2(0., 2.5), size - border, radius - border);
        fill.rgb += v[6].z * clamp(below * scale + .5, 0., 1.) * clamp(.5 - (face + border) * scale, 0., 1.);
    }
    vec4 all = over(vec4(0.), fill, clamp(.5 - face * scale, 0., 1.));
    if (thickness > 0.) all = over(all, v[3], clamp(.5 - card(at + vec2(0., thickness), size, radius) * scale, 0., 1.));
    if (shadow > 0.) {
        float below = card(at + vec2(0., thickness + 2.), size - vec2(2., 1.), radius);
        all = over(all, v[4], smoothstep(shadow, -shadow, below));
    }
    bool isRight = at.x >= 0., isBefore = at.x * v[7].z <= at.y * v[7].y;  // the end of the sweep
    return v[6].w >= 1. || (v[6].w > .5 ? isRight || isBefore : isRight && isBefore) ? all : vec4(0.);
})";

// What is left of a shape away from its rim. Most pixels are there, and software renderers feel each of them.
static const std::string insideCode = fragmentHead + R"(
vec4 paint() { return over(vec4(0.), mix(v[1], v[0], clamp(.5 + .5 * at.y / v[6].y, 0., 1.)), 1.); })";

static const std::string triangleCode = fragmentHead + R"(
vec4 paint() {  // v: colour; pixels from the tip to its far side
    return over(vec4(0.), v[0], clamp(.5 - (at.x + at.y) * v[1].x, 0., 1.));
})";

static const std::string glyphCode = fragmentHead + R"(
vec4 paint() {  // v: part of the texture, colour, outline; half size, units for a step of brightness, bolder; outline
    float inside = (texture(picture, mix(v[0].xy, v[0].zw, at / v[3].xy * .5 + .5)).r - 128. / 255.) * v[3].z + v[3].w;
    vec4 letter = over(vec4(0.), v[1], clamp(inside * scale + .5, 0., 1.));
    float outline = min(v[4].x, 128. / 255. * v[3].z - v[3].w - .5 / scale);  // ends where the distances do
    return outline > 0. ? over(letter, v[2], clamp((inside + outline) * scale + .5, 0., 1.)) : letter;
})";

static const std::string pictureCode = fragmentHead + R"(
vec4 paint() {  // v: part of the texture, colour; half size
    vec2 place = mix(v[0].xy, v[0].zw, at / v[2].xy * .5 + .5);
    vec2 x = dFdx(place) * .25, y = dFdy(place) * .25;  // four looks, since pictures are often drawn much smaller
    vec2 low = min(v[0].xy, v[0].zw), high = max(v[0].xy, v[0].zw);  // beyond them lie others
    return .25 * v[1] *
           (texture(picture, clamp(place + x + y, low, high)) + texture(picture, clamp(place + x - y, low, high)) +
            texture(picture, clamp(place - x + y, low, high)) + texture(picture, clamp(place - x - y, low, high)));
})";

// One look is enough where the picture is about as large as it was taken. That is true of whole boards, which cover half
// of the screen.
static const std::string printCode = fragmentHead + R"(
vec4 paint() { return v[1] * texture(picture, mix(v[0].xy, v[0].zw, at / v[2].xy * .5 + .5)); })";

static constexpr glm::ivec2 sheetSize{4096, 2048};  // holds all letters of a Chinese game

static Texture EmptySheet() {
    Texture sheet(sheetSize, Texture::Kind::Gray);
    constexpr int rows = 64;  // at a time: quicker than all at once, and the title waits for it
    const std::vector<std::uint8_t> nothing(sheetSize.x * rows);
    for (int y = 0; y < sheetSize.y; y += rows) sheet.Write({0, y}, {sheetSize.x, rows}, nothing.data());
    return sheet;
}

CanvasPainter::CanvasPainter(Drawing& drawing)
    : drawing(drawing),
      programs{{vertexCode, shapeCode}, {vertexCode, insideCode},  {vertexCode, triangleCode},
               {vertexCode, glyphCode}, {vertexCode, pictureCode}, {vertexCode, printCode}},
      rectangles(sizeof(Stamp) / sizeof(vec4)),
      glyphs(EmptySheet()) {
    TryAll();
    drawing.onLook.Add({}, [this](Look& all) { Gather(all); });
    drawing.onGround.Add({}, [this] { DrawAll(true); });
    drawing.onTop.Add({}, [this] { DrawAll(false); });
}

// A program is translated when it first draws. That can take a twentieth of a second, so it does not wait for a fight.
void CanvasPainter::TryAll() {
    drawing.frame.Use();
    SetBlend(Blend::Over);
    for (const Program& program : programs) {
        program.Use();
        (&program >= &programs[Picture] ? drawing.album.texture : glyphs).Bind();
        rectangles.Draw(std::vector<Stamp>(1));  // without any size
    }
}

void CanvasPainter::Gather(Look& all) {
    look = &all;
    DrawAhead();
    isSheetNew = false;
    PaintAll();
    if (isSheetNew) PaintAll();  // the first letters have lost their places to later ones
}

void CanvasPainter::PaintAll() {
    batches.clear();
    for (const Placed& each : Service<Interface>().Graphics())
        if (each.alpha > 0) Guard(each.graphic, "Paint", [&] { each.graphic->Paint(*this, each); });
}

void CanvasPainter::DrawAll(bool onGround) {
    SetBlend(Blend::Over);
    for (const Batch& batch : batches) {
        if (batch.onGround != onGround) continue;
        const Program& program = programs[batch.kind];
        program.Use();
        program.Set("toClipSpace", drawing.CanvasToClip());
        program.Set("pixels", drawing.Scale());
        if (batch.texture) batch.texture->Bind();
        rectangles.Draw(batch.stamps);
    }
}

// A few letters for later, since a new panel may need a hundred at once.
void CanvasPainter::DrawAhead() {
    Glyphs& all = Service<Glyphs>();
    std::size_t at = 0;
    for (int drawn = 0; drawn < 4 && at < all.ahead.size();) {
        const char32_t letter = NextLetter(all.ahead, at);
        if (letters.contains(letter) || all.Find(letter).blank) continue;
        FindLetter(letter);
        ++drawn;
    }
    all.ahead.erase(0, at);
}

static bool Overlap(const RectTransform::Corners& one, const RectTransform::Corners& other) {
    return glm::all(glm::lessThan(one.min, other.max)) && glm::all(glm::lessThan(other.min, one.max));
}

void CanvasPainter::Add(Kind kind, const Texture* texture, const Placed& at, const Corners& box, float margin,
                        std::initializer_list<vec4> values) {
    const Plane& plane = at.plane;
    const Vec2 middle = plane(box.Middle()), half = (box.max - box.min) / 2.0f + margin;
    const Vec2 reach = glm::abs(plane.right) * half.x + glm::abs(plane.up) * half.y;
    const Corners covers{glm::max(middle - reach, at.clip.min), glm::min(middle + reach, at.clip.max)};
    if (covers.min.x >= covers.max.x || covers.min.y >= covers.max.y) return;

    Batch* batch = nullptr;
    for (auto each = batches.rbegin(); each != batches.rend() && !batch; ++each)
        if (each->onGround != at.onGround) break;
        else if (each->kind == kind && each->texture == texture) batch = &*each;
        else if (Overlap(each->covers, covers)) break;
    if (!batch) batch = &batches.emplace_back(kind, texture, at.onGround, covers);
    batch->covers = {glm::min(batch->covers.min, covers.min), glm::max(batch->covers.max, covers.max)};
    Stamp& stamp =
        batch->stamps.emplace_back(vec4(middle, half), vec4(plane.right, plane.up), vec4(at.clip.min, at.clip.max));
    std::copy(values.begin(), values.end(), stamp.values);
    stamp.values[7].x = at.alpha;
    const vec4 toClip = drawing.CanvasToClip();
    const Vec2 scale(toClip), start(toClip.z, toClip.w);
    const std::uint64_t source = 2 * kind + at.onGround + (texture ? 16ull * texture->id : 0);
    look->Add(covers.min * scale + start, covers.max * scale + start, HashBytes(&stamp, sizeof stamp) + source);
}

void CanvasPainter::Draw(const Placed& at, const Corners& box, const Shape& shape, float sweep) {
    const Vec2 half = (box.max - box.min) / 2.0f;
    const float radius = std::min({shape.radius, half.x, half.y});
    const float thickness = std::max(0.0f, shape.thickness - at.sunk);
    const float margin = 1 + std::max(thickness, shape.shadow > 0 ? thickness + shape.shadow + 1 : 0);
    const float end = sweep * glm::two_pi<float>();
    const auto add = [&](Kind kind, const Placed& part) {
        Add(kind, nullptr, part, box, margin,
            {ToVector(shape.top), ToVector(shape.bottom), ToVector(shape.borderColor), ToVector(shape.edgeColor),
             ToVector(shape.shadowColor), vec4(radius, shape.border, thickness, shape.shadow),
             vec4(half, shape.shine, sweep), vec4(0, glm::sin(end), glm::cos(end), 0)});
    };
    // A large one is drawn in five parts: its inside, and the rim round it.
    const Vec2 rim{shape.border + 2, std::max(radius, shape.border + 4)};
    const Vec2 inside = 2.0f * (half - rim);
    Placed middle = at;
    middle.ClipTo({box.min + rim, box.max - rim});
    const bool isStraight = at.plane.right.y == 0 && at.plane.up.x == 0 && sweep == 1;
    const bool coversItself = shape.top.alpha + shape.bottom.alpha == 510 || thickness + shape.shadow == 0;
    if (!isStraight || !coversItself || inside.x * inside.y < 2000 || middle.clip.min.x >= middle.clip.max.x ||
        middle.clip.min.y >= middle.clip.max.y)
        return add(Shapes, at);
    add(Inside, middle);
    Placed above = at, below = at, left = middle, right = middle;
    above.clip.min.y = middle.clip.max.y;
    below.clip.max.y = middle.clip.min.y;
    left.clip = {{at.clip.min.x, middle.clip.min.y}, {middle.clip.min.x, middle.clip.max.y}};
    right.clip = {{middle.clip.max.x, middle.clip.min.y}, {at.clip.max.x, middle.clip.max.y}};
    for (const Placed& part : {above, below, left, right}) add(Shapes, part);
}

void CanvasPainter::DrawTriangle(const Placed& at, Vec2 tip, Vec2 left, Vec2 right, Color color) {
    Placed corner = at;
    const Vec2 start = at.plane(tip), one = at.plane(left) - start, other = at.plane(right) - start;
    corner.plane = {start, one, other};
    const float height = std::abs(one.x * other.y - one.y * other.x) / glm::distance(one, other);
    Add(Triangle, nullptr, corner, {{0, 0}, {1, 1}}, 0, {ToVector(color), vec4(height * drawing.Scale())});
}

void CanvasPainter::DrawPicture(const Placed& at, const Corners& box, const Texture& texture, vec4 part, Color color) {
    const float texels = std::abs(part.z - part.x) * static_cast<float>(texture.size.x);
    const float pixels = (box.max.x - box.min.x) * glm::length(at.plane.right) * drawing.Scale();
    Add(texels < 1.3f * pixels ? Print : Picture, &texture, at, box, 0,
        {part, ToVector(color), vec4(box.max - box.min, 0, 0) / 2.0f});
}

void CanvasPainter::DrawLetter(const Placed& at, Vec2 start, float size, char32_t letter, const Ink& ink) {
    const Spot& spot = FindLetter(letter);
    DrawGlyph(at, {start + spot.min * size, start + spot.max * size}, spot, size / Glyphs::letterSize, ink);
}

const CanvasPainter::Spot& CanvasPainter::FindLetter(char32_t letter) {
    const auto known = letters.find(letter);
    if (known != letters.end()) return known->second;
    const Glyphs::Drawing drawn = Service<Glyphs>().Draw(letter);
    const Spot spot = Keep(drawn.field, drawn.min, drawn.max);
    return letters[letter] = spot;
}

void CanvasPainter::DrawIcon(const Placed& at, const Corners& box, const std::string& name, const Ink& ink,
                             bool flipX) {
    auto known = icons.find(name);
    if (known == icons.end()) known = icons.emplace(name, Keep(Service<Glyphs>().DrawIcon(name), {}, {})).first;
    Spot spot = known->second;
    if (flipX) std::swap(spot.part.x, spot.part.z);
    const float unitsPerPixel = (box.max.x - box.min.x) / (Glyphs::iconSize - 2 * DistanceField::reach);
    const float border = DistanceField::reach * unitsPerPixel;
    DrawGlyph(at, {box.min - border, box.max + border}, spot, unitsPerPixel, ink);
}

void CanvasPainter::DrawGlyph(const Placed& at, const Corners& box, const Spot& spot, float unitsPerPixel,
                              const Ink& ink) {
    const float units = unitsPerPixel * DistanceField::reach * 255 / 127;
    Add(Glyph, &glyphs, at, box, 0,
        {spot.part, ToVector(ink.color), ToVector(ink.outlineColor),
         vec4((box.max - box.min) / 2.0f, units, ink.bolder), vec4(ink.outline)});
}

CanvasPainter::Spot CanvasPainter::Keep(const DistanceField& field, Vec2 min, Vec2 max) {
    if (free.x + field.size.x >= sheetSize.x) {
        free = {1, free.y + rowHeight + 1};
        rowHeight = 0;
    }
    if (free.y + field.size.y >= sheetSize.y) {  // full: it begins anew
        letters.clear();
        icons.clear();
        Service<Glyphs>().ahead.clear();
        free = {1, 1};
        rowHeight = 0;
        isSheetNew = true;
        drawing.Forget();  // another letter may come to the same place, here and on the screen
    }
    glyphs.Write(free, field.size, field.distances.data());
    const Vec2 start = Vec2(free) / Vec2(sheetSize), end = Vec2(free + field.size) / Vec2(sheetSize);
    free.x += field.size.x + 1;
    rowHeight = std::max(rowHeight, field.size.y);
    return {{start.x, end.y, end.x, start.y}, min, max};  // the top row comes first
}
