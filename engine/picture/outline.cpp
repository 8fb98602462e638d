#include "engine/picture/outline.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>
#include <utility>

using glm::vec2;

namespace {
// Reads the path language of SVG: a letter for what to draw, then its numbers; a small letter counts them from the
// place where the pen is.
class PathReader {
public:
    explicit PathReader(std::string_view path) : text(path) {}

    Outline Read() {
        char command = 0;
        while (SkipSpace(), !text.empty()) {
            if (std::isalpha(static_cast<unsigned char>(text.front()))) {
                command = text.front();
                text.remove_prefix(1);
            } else if (command == 'M') command = 'L';
            else if (command == 'm') command = 'l';
            relative = command >= 'a';
            Draw(relative ? command - 'a' + 'A' : command);
            before = command & ~32;
        }
        EndLine();
        return std::move(outline);
    }

private:
    void Draw(char command) {
        if (command == 'Z') {
            EndLine();
            pen = start;
            return;
        }
        if (command == 'M') {
            EndLine();
            start = pen = Point();
            return;
        }
        if (!drawing) Put(pen, 1);
        drawing = true;
        const bool curved = before == 'C' || before == 'S' || before == 'Q' || before == 'T';
        const vec2 mirrored = curved ? 2.0f * pen - bend : pen;
        if (command == 'L') Line(Point());
        else if (command == 'H') Line({Number() + (relative ? pen.x : 0), pen.y});
        else if (command == 'V') Line({pen.x, Number() + (relative ? pen.y : 0)});
        else if (command == 'C' || command == 'S') {
            const vec2 first = command == 'C' ? Point() : mirrored, second = Point();
            Curve(first, second, Point());
        } else if (command == 'Q' || command == 'T') {
            const vec2 middle = command == 'Q' ? Point() : mirrored, end = Point();
            Curve(glm::mix(pen, middle, 2 / 3.0f), glm::mix(end, middle, 2 / 3.0f), end);
            bend = middle;
        } else if (command == 'A') Arc();
        else text = {};  // no path at all
    }

    // A part of an ellipse, given by its two ends, as one curve for each quarter.
    void Arc() {
        vec2 radius = glm::abs(vec2{Number(), Number()});  // braces keep their order
        const float turn = Number() * std::numbers::pi_v<float> / 180;
        const bool longWay = Flag(), clockwise = Flag();
        const vec2 end = Point();
        if (radius.x < 1e-5f || radius.y < 1e-5f || end == pen) return Line(end);

        const vec2 right(std::cos(turn), std::sin(turn)), up(-right.y, right.x);
        const auto toCircle = [&](vec2 at) { return vec2(glm::dot(at, right), glm::dot(at, up)) / radius; };
        const vec2 half = toCircle((pen - end) * 0.5f);
        const float length = glm::length(half);
        if (length > 1) radius *= length;  // too small to reach the end
        const vec2 one = half / std::max(length, 1.0f);
        const float away = std::sqrt(std::max(0.0f, 1 / glm::dot(one, one) - 1)) * (longWay == clockwise ? -1 : 1);
        const vec2 middle = away * vec2(one.y, -one.x);
        const auto onEllipse = [&](vec2 at) { return at.x * radius.x * right + at.y * radius.y * up; };
        const vec2 center = onEllipse(middle) + (pen + end) * 0.5f;

        const float first = std::atan2(one.y - middle.y, one.x - middle.x);
        float sweep = std::atan2(-one.y - middle.y, -one.x - middle.x) - first;
        if (clockwise && sweep < 0) sweep += 2 * std::numbers::pi_v<float>;
        if (!clockwise && sweep > 0) sweep -= 2 * std::numbers::pi_v<float>;
        const int parts = std::max(1, int(std::ceil(std::abs(sweep) / 1.5708f - 0.001f)));
        const float step = sweep / parts, reach = 4 / 3.0f * std::tan(step / 4);
        for (int i = 0; i < parts; ++i) {
            const float from = first + step * i, to = from + step;
            const vec2 a(std::cos(from), std::sin(from)), b(std::cos(to), std::sin(to));
            Curve(center + onEllipse(a + reach * vec2(-a.y, a.x)), center + onEllipse(b - reach * vec2(-b.y, b.x)),
                  i + 1 == parts ? end : center + onEllipse(b));
        }
    }

    void Line(vec2 to) { Put(pen = to, 1); }
    void Curve(vec2 first, vec2 second, vec2 to) {
        Put(first, 2);
        Put(bend = second, 2);
        Line(to);
    }
    void Put(vec2 point, char tag) {
        outline.points.push_back(point);
        outline.tags.push_back(tag);
    }
    void EndLine() {
        if (std::exchange(drawing, false)) outline.ends.push_back(outline.points.size() - 1);
    }

    void SkipSpace() {
        while (!text.empty() && (text.front() == ',' || std::isspace(static_cast<unsigned char>(text.front()))))
            text.remove_prefix(1);
    }
    float Number() {
        SkipSpace();
        if (text.starts_with('+')) text.remove_prefix(1);
        float number = 0;
        const auto end = std::from_chars(text.data(), text.data() + text.size(), number).ptr;
        if (end == text.data()) text = {};  // no number: the end of this path
        else text.remove_prefix(end - text.data());
        return number;
    }
    bool Flag() {  // the next number may follow without a space
        SkipSpace();
        const bool set = text.starts_with('1');
        text.remove_prefix(std::min<std::size_t>(1, text.size()));
        return set;
    }
    vec2 Point() {
        const float x = Number(), y = Number();
        return vec2(x, y) + (relative ? pen : vec2(0));
    }

    std::string_view text;
    Outline outline;
    vec2 pen{0, 0}, start{0, 0};
    vec2 bend{0, 0};  // what the last curve was bent by
    char before = 0;
    bool relative = false;
    bool drawing = false;
};
}

Outline ParseSvgPath(std::string_view path) { return PathReader(path).Read(); }
