#include "game/ui/widgets/text_lines.h"
#include "engine/picture/glyphs.h"
#include "engine/system/input.h"
#include "engine/ui/canvas_painter.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

using Box = RectTransform::Corners;

// What the letters from here to there cover, line by line. Blanks at the ends of a line don't count.
static std::vector<Box> BoxesOf(const Text& text, std::size_t from, std::size_t to) {
    std::vector<Box> boxes;
    int line = -1;
    for (const Text::Character& each : text.Characters()) {
        const char letter = text.text[each.at];
        if (each.at < from || each.at >= to || letter == ' ' || letter == '\n') continue;
        if (std::exchange(line, each.line) != each.line) boxes.push_back({each.min, each.max});
        boxes.back() = {glm::min(boxes.back().min, each.min), glm::max(boxes.back().max, each.max)};
    }
    return boxes;
}

static void DrawLine(CanvasPainter& painter, const Placed& at, const Box& letters, TextLine kind, Color color) {
    const float height = letters.max.y - letters.min.y, size = height / Glyphs::capitals;
    const float thickness = std::max(1.0f, std::floor(size / 10));
    const float middle = letters.min.y + (kind == TextLine::Through ? height * 0.45f
                                          : kind == TextLine::Below ? size * -0.16f
                                                                    : 0);
    painter.Draw(at, {{letters.min.x, middle - thickness / 2}, {letters.max.x, middle + thickness / 2}},
                 {.radius = thickness, .top = color, .bottom = color});
}

TextUnderline::TextUnderline() {
    color = {0, 0, 0};
    blocksTouches = false;
}

void TextUnderline::Paint(CanvasPainter& painter, const Placed& at) const {
    const auto text = gameObject.Get<Text>();
    Placed faded = at;
    faded.alpha *= strength;
    for (const Box& each : BoxesOf(*text, 0, text->text.size()))
        DrawLine(painter, faded, each, kind, usesTextColor ? text->color : OpaqueColor());
}

LinkText::LinkText() {
    color = Text::linkColor;
    blocksTouches = false;
}

void LinkText::Awake() {
    Graphic::Awake();
    auto& button = gameObject.Add<Button>();
    button.changesLook = false;
    button.onClick.Add(this, [this] { Tap(gameObject.Get<RectTransform>()->ToLocal(Service<Input>().ended)); });
}

std::vector<LinkText::Link> LinkText::Links() const {
    constexpr std::string_view opening = "<link=", closing = "</link>";
    const auto label = gameObject.Get<Text>();
    const std::string& text = label->text;
    std::vector<Link> links;
    for (std::size_t start = 0; (start = text.find(opening, start)) != text.npos;) {
        const std::size_t name = start + opening.size(), first = text.find('>', name), end = text.find(closing, name);
        if (first > end || end == text.npos) break;
        links.push_back({text.substr(name, first - name), BoxesOf(*label, first, end)});
        start = end;
    }
    return links;
}

// A finger is larger than a letter, so it means the nearest link.
void LinkText::Tap(Vec2 place) {
    float nearest = 24;
    std::string name;
    for (const Link& link : Links())
        for (const Box& box : link.boxes)
            if (const float way = glm::distance(place, glm::clamp(place, box.min, box.max)); way < nearest) {
                nearest = way;
                name = link.name;
            }
    if (name.empty()) return;
    LogNote("link: " + name);
    WiredCall call = onLink;
    call.arguments.emplace_back(name);
    call.Send();
}

void LinkText::Paint(CanvasPainter& painter, const Placed& at) const {
    for (const Link& link : Links())
        for (const Box& each : link.boxes) DrawLine(painter, at, each, TextLine::Below, OpaqueColor());
}
