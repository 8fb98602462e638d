#include "engine/picture/recipe.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"

#include <fmt/format.h>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include <algorithm>
#include <sstream>

namespace Workshop {

using glm::vec3;

namespace {

constexpr float baseHeight = 0.13f;

struct Line {
    std::string place = {};  // "figures/knight.txt:3"
    std::string verb = {}, name = {}, profile = {};
    std::vector<std::string> words = {};  // the rest
};

struct Shape {
    vec3 at{0}, rot{0}, size{1}, scale{1}, about{0}, between{-1e9f, 1e9f, 0};
    float r = 0.1f, bevel = 0.06f, gap = 0, arc = 360, y = 0, n = 6, around = 1, seg = 24, twin = 0, hidden = 0;
};

const std::map<std::string_view, vec3 Shape::*> vectors = {{"at", &Shape::at},       {"rot", &Shape::rot},
                                                           {"size", &Shape::size},   {"scale", &Shape::scale},
                                                           {"about", &Shape::about}, {"between", &Shape::between}};
const std::map<std::string_view, float Shape::*> numbers = {
    {"r", &Shape::r}, {"bevel", &Shape::bevel}, {"gap", &Shape::gap},       {"arc", &Shape::arc},
    {"y", &Shape::y}, {"n", &Shape::n},         {"around", &Shape::around}, {"seg", &Shape::seg}};
const std::map<std::string_view, float Shape::*> flags = {{"twin", &Shape::twin}, {"hidden", &Shape::hidden}};

float ToNumber(const std::string& word) { return Value(word).As<float>(); }

vec3 ToVector(const std::string& word, vec3 result) {  // "1,0,.5"; what is left out stays
    std::istringstream parts(word);
    std::string part;
    for (int i = 0; i < 3 && std::getline(parts, part, ','); ++i) result[i] = ToNumber(part);
    return result;
}

Shape ReadShape(const std::vector<std::string>& words) {
    Shape shape;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string& key = words[i];
        if (const auto flag = flags.find(key); flag != flags.end()) {
            shape.*flag->second = 1;
            continue;
        }
        if (i + 1 == words.size()) ThrowBadData("there is nothing after " + key);
        const std::string& word = words[++i];
        if (const auto vector = vectors.find(key); vector != vectors.end())
            shape.*vector->second = ToVector(word, shape.*vector->second);
        else if (const auto number = numbers.find(key); number != numbers.end()) shape.*number->second = ToNumber(word);
        else ThrowBadData("there is no setting " + key);
    }
    return shape;
}

// The lines of a recipe, after those of the one that it is like.
std::vector<Line> ReadLines(const std::string& figure, int depth = 0) {
    const std::string path = "figures/" + figure + ".txt";
    if (depth > 8) throw std::runtime_error(path + ": is like itself");
    std::istringstream text(Service<Assets>().LoadText(path));
    std::vector<Line> lines;
    int number = 0;
    for (std::string written; std::getline(text, written);) {
        ++number;
        written.resize(std::min(written.find('#'), written.size()));
        const std::size_t colon = std::min(written.find(':'), written.size());
        Line line{.place = fmt::format("{}:{}", path, number)};
        if (colon < written.size()) line.profile = written.substr(colon + 1);
        std::istringstream words(written.substr(0, colon));
        if (!(words >> line.verb)) continue;
        words >> line.name;
        for (std::string word; words >> word;) line.words.push_back(word);
        if (line.verb != "like") {
            lines.push_back(std::move(line));
            continue;
        }
        const std::vector<Line> others = ReadLines(line.name, depth + 1);
        lines.insert(lines.end(), others.begin(), others.end());
    }
    return lines;
}

class Builder {
public:
    Builder(const Recipes& recipes, const std::vector<Line>& lines, const std::string& pose) : recipes(recipes) {
        const auto forEach = [&](auto work) {
            for (const Line& line : lines) {
                try {
                    work(line);
                } catch (const std::exception& error) {
                    Log(fmt::format("{}: {}", line.place, error.what()));
                }
            }
        };
        forEach([&](const Line& line) {  // these count for the lines before them, too
            if (line.verb == "swap") swaps[line.name] = line.words.empty() ? "" : line.words[0];
            if (line.verb == "scale") scale = ToNumber(line.name);
            if (line.verb != "pose" || line.name != pose || line.words.empty()) return;
            moves[line.words[0]] = ReadShape({line.words.begin() + 1, line.words.end()});
            model.pose = pose;
        });
        forEach([&](const Line& line) { Add(line); });
        for (Vertex& vertex : model.mesh.vertices) vertex.position *= scale;
        model.foot *= scale;
    }

    Model model;

private:
    using Adder = void (Builder::*)(const Line& line, const Shape& shape, const Mesh::Look& look);

    void Add(const Line& line) {
        static const std::map<std::string_view, Adder> adders = {
            {"turn", &Builder::AddTurned}, {"ball", &Builder::AddBall}, {"box", &Builder::AddBox},
            {"ring", &Builder::AddRing},   {"eyes", &Builder::AddEyes}, {"dots", &Builder::AddDots}};
        if (line.verb == "swap" || line.verb == "scale" || line.verb == "pose") return;
        if (line.verb == "stand") return AddBase(line);
        if (line.verb == "part") {
            part = line.name;
            isPartHidden = !line.words.empty() && line.words[0] == "hidden";
            return;
        }
        const auto adder = adders.find(line.verb);
        if (adder == adders.end()) ThrowBadData("there is no shape " + line.verb);
        const auto move = moves.find(part);
        if (move == moves.end() ? isPartHidden : move->second.hidden > 0) return;

        const Shape shape = ReadShape(line.words);
        const std::size_t first = model.mesh.vertices.size();
        ++pieces;
        const int copies = shape.twin > 0 ? 2 : static_cast<int>(shape.around);
        for (int copy = 0; copy < copies; ++copy) (this->*adder->second)(line, shape, LookOf(shape, copy));
        if (move != moves.end()) Move(first, move->second);
        if (line.verb != "dots") lastShape = first;
    }

    // Where one of the copies stands.
    Mesh::Look LookOf(const Shape& shape, int copy) const {
        Mesh::Look look;
        look.place = {shape.at + vec3(0, shape.y + model.foot, 0), shape.rot};
        look.scale = shape.scale;
        look.segments = static_cast<int>(shape.seg);
        look.grain = glm::fract(vec3(0.37f, 0.61f, 0.83f) * static_cast<float>(pieces)) * 20.0f;
        vec3& at = look.place.at;
        vec3& turn = look.place.turn;
        if (shape.twin > 0 && copy == 1) {
            at.x = -at.x;
            turn = {turn.x, -turn.y, -turn.z};
        } else if (copy > 0) {
            const float degrees = 360 * static_cast<float>(copy) / shape.around;
            at = Placement{{}, {0, degrees, 0}}.Rotation() * at;
            turn.y += degrees;
        }
        return look;
    }

    Paint FindPaint(const std::string& name) const {
        const auto swap = swaps.find(name);
        return recipes.FindPaint(swap == swaps.end() ? name : swap->second);
    }

    void AddBase(const Line& line) {
        model.hasOutline = line.name != "scenery";
        if (line.name == "none" || line.name == "scenery") return;
        if (line.words.empty()) ThrowBadData("how wide is its base?");
        const float r = ToNumber(line.words[0]);
        const Paint wood = FindPaint("basewood"), top = FindPaint(line.name);
        const float edge = baseHeight - 0.01f;
        Mesh::Look look;
        look.segments = r > 1 ? 40 : 26;
        model.mesh.AddSpun({{{r * 0.97f, 0}, wood},
                            {{r, 0.05f}, wood},
                            {{r * 0.96f, edge}, wood, true},
                            {{r * 0.9f, baseHeight}, top, true},
                            {{r * 0.5f, baseHeight}, top},
                            {{0, baseHeight}, top}},
                           look);
        model.baseVertices = model.mesh.vertices.size();
        model.foot = baseHeight;
    }

    void AddTurned(const Line& line, const Shape&, const Mesh::Look& look) {
        std::vector<Mesh::ProfilePoint> profile;
        Paint paint = FindPaint(line.name);
        std::istringstream words(line.profile);
        for (std::string word; words >> word;) {
            if (word == "/") {
                if (!profile.empty()) profile.back().sharp = true;
            } else if (std::isalpha(static_cast<unsigned char>(word[0]))) {
                paint = FindPaint(word);
                if (!profile.empty()) profile.back().paint = paint;
            } else {
                profile.push_back({glm::vec2(ToVector(word, {})), paint});
            }
        }
        if (profile.size() < 2) ThrowBadData("a profile needs two points");
        model.mesh.AddSpun(profile, look);
    }

    void AddBall(const Line& line, const Shape& shape, const Mesh::Look& look) {
        model.mesh.AddBall(FindPaint(line.name), shape.size, look);
    }
    void AddBox(const Line& line, const Shape& shape, const Mesh::Look& look) {
        model.mesh.AddBox(FindPaint(line.name), shape.size, shape.bevel, look);
    }
    void AddRing(const Line& line, const Shape& shape, const Mesh::Look& look) {
        model.mesh.AddRing(FindPaint(line.name), shape.size.x, shape.r, shape.arc, look);
    }

    void AddEyes(const Line& line, const Shape& shape, const Mesh::Look& look) {  // they look at the viewer
        for (const float side : {-1.0f, 1.0f}) {
            Mesh::Look eye = look;
            eye.segments = 18;
            eye.place.at.x += side * shape.gap;
            model.mesh.AddBall(FindPaint(line.name), shape.r * vec3(1, 1.15f, 0.6f), eye);
            eye.place.at += shape.r * vec3(-side * 0.12f, -0.05f, -0.42f);
            model.mesh.AddBall(FindPaint("ink"), shape.r * vec3(0.55f, 0.68f, 0.35f), eye);
        }
    }

    // Sprinkled over the shape before, never closer than they are wide.
    void AddDots(const Line& line, const Shape& shape, const Mesh::Look& look) {
        const Paint paint = FindPaint(line.name);
        const std::vector<Vertex> below(model.mesh.vertices.begin() + static_cast<std::ptrdiff_t>(lastShape),
                                        model.mesh.vertices.end());
        std::uint32_t seed = static_cast<std::uint32_t>(pieces) * 7919;
        const auto chance = [&] {
            return static_cast<float>((seed = seed * 747796405u + 2891336453u) >> 8) / 0x1000000;
        };
        std::vector<vec3> taken;
        for (int tries = 0; tries < 4000 && !below.empty() && taken.size() < static_cast<std::size_t>(shape.n);
             ++tries) {
            const Vertex& spot = below[static_cast<std::size_t>(chance() * static_cast<float>(below.size()))];
            const float height = spot.position.y - model.foot;
            const bool isFree = std::all_of(taken.begin(), taken.end(), [&](vec3 other) {
                return glm::distance(other, spot.position) > shape.r * 2.5f;
            });
            if (!isFree || height < shape.between.x || height > shape.between.y || spot.normal.y < -0.2f) continue;
            taken.push_back(spot.position);
            const vec3 way = glm::normalize(spot.normal);
            Mesh::Look dot = look;
            dot.place = {
                spot.position,
                {glm::degrees(std::acos(glm::clamp(way.y, -1.0f, 1.0f))), glm::degrees(std::atan2(way.x, way.z)), 0}};
            dot.segments = 14;
            model.mesh.AddBall(paint, shape.r * (0.75f + 0.5f * chance()) * vec3(1, 0.28f, 1), dot, 100);
        }
    }

    void Move(std::size_t first, const Shape& move) {
        const glm::mat3 rotation = Placement{{}, move.rot}.Rotation();
        const vec3 pivot = move.about + vec3(0, model.foot, 0);
        for (std::size_t i = first; i < model.mesh.vertices.size(); ++i) {
            Vertex& vertex = model.mesh.vertices[i];
            vertex.position = pivot + rotation * ((vertex.position - pivot) * move.scale) + move.at;
            vertex.normal = glm::normalize(rotation * (vertex.normal / move.scale));
        }
    }

    const Recipes& recipes;
    std::map<std::string, std::string> swaps;  // paints
    std::map<std::string, Shape> moves;        // of parts, in this pose
    float scale = 1;
    std::string part;
    bool isPartHidden = false;
    int pieces = 0;
    std::size_t lastShape = 0;  // its first vertex
};

}

FigureName SplitFigure(const std::string& figure) {
    const auto split = [](const std::string& text, char mark) {
        const std::size_t at = std::min(text.find(mark), text.size());
        return std::pair(text.substr(0, at), text.substr(std::min(at + 1, text.size())));
    };
    const auto [name, heading] = split(figure, '@');
    const auto [recipe, pose] = split(name, ':');
    return {recipe, pose, std::atoi(heading.c_str())};
}

Recipes::Recipes() {
    OrderedMap<std::string, PaintRow> rows;
    Service<Assets>().LoadInto(rows, "look/paints.json");
    for (const auto& [name, row] : rows) paints[name] = {ToLinear(row.color), row.finish};
}

Paint Recipes::FindPaint(const std::string& name) const {
    const auto found = paints.find(name);
    if (found == paints.end()) ThrowBadData("there is no paint " + name);
    return found->second;
}

Model Recipes::Build(const std::string& figure, const std::string& pose) const {
    static const std::vector<Line> pawn = {
        {"pawn", "turn", "sand", ".44,0 .46,.10 .34,.22 .18,.60 .15,.80 / .27,.84 .27,.90 / .14,.94", {}},
        {"pawn", "ball", "sand", "", {"at", "0,1.14,0", "size", ".28,.28,.28"}}};
    std::vector<Line> lines = pawn;
    Guard(nullptr, "figure", [&] { lines = ReadLines(figure); });
    return Builder(*this, lines, pose).model;
}

std::set<std::string> Recipes::PosesOf(const std::string& figure) {
    std::set<std::string> poses;
    for (const Line& line : ReadLines(figure))
        if (line.verb == "pose") poses.insert(line.name);
    return poses;
}

}
