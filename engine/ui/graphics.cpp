#include "engine/picture/picture.h"
#include "engine/picture/pictures.h"
#include "engine/ui/canvas_painter.h"
#include "engine/ui/text_layout.h"

#include <algorithm>

static constexpr Color disabledInk{0x5A, 0x38, 0x26};

void Canvas::Awake() {
    auto rect = gameObject.Get<RectTransform>();
    if (!rect) rect = gameObject.Add<RectTransform>();
    if (!inWorld) rect->sizeDelta = Camera::canvasSize;
}

void Canvas::OnEnable() { Service<Interface>().canvases.push_back({this, Branch(gameObject)}); }

void Canvas::OnDisable() {
    std::erase_if(Service<Interface>().canvases, [this](const Interface::Tree& each) { return each.canvas == this; });
}

void Graphic::Awake() {
    if (gameObject.Get<RectTransform>()) return;
    auto& rect = gameObject.Add<RectTransform>();
    rect.anchorMin = {0, 0};
    rect.anchorMax = {1, 1};
    rect.sizeDelta = {0, 0};
}

static Color Mix(Color from, Color to, float share) {
    const auto mix = [&](int a, int b) { return static_cast<std::uint8_t>(std::lround(a + (b - a) * share)); };
    return {mix(from.red, to.red), mix(from.green, to.green), mix(from.blue, to.blue), from.alpha};
}

static Color Tint(Color from, Color tint) {  // alpha counts for a graphic as a whole: see Placed
    const auto multiply = [](int a, int b) { return static_cast<std::uint8_t>((a * b + 127) / 255); };
    return {multiply(from.red, tint.red), multiply(from.green, tint.green), multiply(from.blue, tint.blue), from.alpha};
}

float Image::Thickness() const {
    const Shape* shape = Service<Interface>().shapes.Find(sprite);
    return shape ? shape->thickness : 0;
}

// The largest box of these proportions, in the middle.
static RectTransform::Corners Fit(const RectTransform::Corners& box, Vec2 size) {
    const Vec2 space = box.max - box.min, middle = box.Middle();
    const Vec2 half = size * std::min(space.x / size.x, space.y / size.y) / 2.0f;
    return {middle - half, middle + half};
}

// A figure as it stands on the pivot.
static RectTransform::Corners Stand(const PicturePart& figure, float unit, bool isFlipped) {
    Vec2 low = figure.low, high = low + figure.size;
    if (isFlipped) low.x = -std::exchange(high.x, -low.x);
    return {low * unit, high * unit};
}

static RectTransform::Corners PartOf(const RectTransform::Corners& box, glm::vec4 share) {
    return {glm::mix(box.min, box.max, Vec2(share.x, share.y)), glm::mix(box.min, box.max, Vec2(share.z, share.w))};
}

// Its size follows the filling, so that a bar keeps its round end.
static void PaintShape(CanvasPainter& painter, const Placed& at, Shape shape, const Image& image) {
    if (at.disabled && shape.thickness > 0) {
        const Shape& gray = Service<Interface>().shapes["disabled"];
        shape.top = gray.top, shape.bottom = gray.bottom, shape.edgeColor = gray.edgeColor;
    }
    for (Color Shape::*each : {&Shape::top, &Shape::bottom, &Shape::borderColor, &Shape::edgeColor})
        shape.*each = Tint(Mix(shape.*each, {}, at.lighter), image.color);
    const Vec2 size = at.box.max - at.box.min;
    const float end = std::min({2 * shape.radius, size.x, size.y});
    painter.Draw(at, {at.box.min, at.box.min + glm::max(size * image.FilledShare(), end)}, shape,
                 image.fill == Image::Fill::Radial ? image.fillAmount : 1);
}

Vec2 Image::FilledShare() const {
    return {fill == Fill::Horizontal ? std::clamp(fillAmount, 0.0f, 1.0f) : 1,
            fill == Fill::Vertical ? std::clamp(fillAmount, 0.0f, 1.0f) : 1};
}

void Image::Paint(CanvasPainter& painter, const Placed& at) const {
    if (sprite.empty() || (fill != Fill::None && fillAmount <= 0)) return;
    if (const Shape* shape = Service<Interface>().shapes.Find(sprite)) return PaintShape(painter, at, *shape, *this);

    const bool isIcon = sprite.starts_with(iconFolder);
    PicturePart part = isIcon ? PicturePart{.size = {1, 1}} : FindPicture(sprite);
    if (!isIcon && !part.texture) return;
    if (flipX) {
        std::swap(part.uv.x, part.uv.z);
        part.within = {1 - part.within.z, part.within.y, 1 - part.within.x, part.within.w};
    }
    const RectTransform::Corners box = unit > 0           ? Stand(part, unit, flipX)
                                       : keepsProportions ? Fit(at.box, part.size)
                                                          : at.box;
    Placed shown = at;
    if (fill != Fill::None) shown.ClipTo({box.min, glm::mix(box.min, box.max, FilledShare())});
    const Color tint = at.disabled && isIcon ? disabledInk : Mix(OpaqueColor(), {}, at.lighter);
    if (isIcon) painter.DrawIcon(shown, box, sprite.substr(iconFolder.size()), {tint}, flipX);
    else painter.DrawPicture(shown, PartOf(box, part.within), *part.texture, part.uv, tint);
}

// Everything that the layout depends on.
struct Text::Content {
    std::tuple<std::string, float, float, float, bool, Align, VerticalAlign, Vec2, Vec2> values;
};

const TextLayout& Text::Layout() const {
    const auto rect = gameObject.Get<RectTransform>();
    const Vec2 box = rect->Size();
    const auto now = std::tie(text, size, smallestSize, spacing, wraps, align, verticalAlign, box, rect->pivot);
    if (!laidOut || laidOut->values != now) {
        laidOut = std::make_shared<Content>(now);
        const auto isTooLarge = [&] { return layout->size.x > box.x || layout->size.y > box.y; };
        float fontSize = size;
        do layout = std::make_shared<TextLayout>(*this, fontSize, wraps ? box.x : 0);
        while (smallestSize > 0 && isTooLarge() && (fontSize -= 1) >= smallestSize);
        if (!wraps && smallestSize > 0 && layout->size.x > box.x)
            layout = std::make_shared<TextLayout>(*this, smallestSize, box.x);
        layout->Place(*this, box, rect->pivot);
    }
    return *layout;
}

struct Text::Measured {
    std::tuple<std::string, float, float, float> values;
    Vec2 size;
};

Vec2 Text::PreferredSize() const {  // layouts ask in every frame
    const float width = wraps ? gameObject.Get<RectTransform>()->Size().x : 0;
    const auto now = std::tie(text, size, spacing, width);
    if (!measured || measured->values != now) {
        Vec2 needed = TextLayout(*this, size, 0).size;
        if (width > 0) needed.y = TextLayout(*this, size, width).size.y;
        measured = std::make_shared<Measured>(now, needed);
    }
    return measured->size;
}

std::vector<Text::Character> Text::Characters() const {
    std::vector<Character> characters;
    for (const TextLayout::Letter& each : Layout().letters)
        characters.push_back(
            {each.at, each.place, each.place + Vec2(each.advance, each.size * Glyphs::capitals), each.line});
    return characters;
}

void Text::Paint(CanvasPainter& painter, const Placed& at) const {
    constexpr float outlineShare = 0.11f, widestOutline = 4.5f;
    for (const TextLayout::Letter& each : Layout().letters) {
        const Glyphs::Letter& letter = Service<Glyphs>().Find(each.code);
        if (letter.blank) continue;
        painter.DrawLetter(at, each.place, each.size, each.code,
                           {.color = at.disabled ? disabledInk : each.color.value_or(OpaqueColor()),
                            .outline = outline && !at.disabled ? std::min(each.size * outlineShare, widestOutline) : 0,
                            .outlineColor = outlineColor,
                            .bolder = each.size * (letter.font->thicker + (each.bold ? TextLayout::bolder : 0))});
    }
}
