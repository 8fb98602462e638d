#include "engine/picture/glyphs.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"

#include <fmt/format.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <fstream>

static constexpr int finer = 3;  // distance fields are worked out in this many times their size
static constexpr auto iconFile = "node_modules/@iconify-json/game-icons/icons.json";

struct Glyphs::Library {
    Library() { FT_Init_FreeType(&handle); }
    ~Library() { FT_Done_FreeType(handle); }
    FT_Library handle = nullptr;
};

struct Glyphs::Face {
    ~Face() { FT_Done_Face(handle); }
    Font font;
    FT_Face handle = nullptr;
};

Glyphs::Glyphs() : library(std::make_unique<Library>()) {
    std::vector<Font> fonts;
    Service<Assets>().LoadInto(fonts, "look/fonts.json");
    for (const Font& font : fonts) {
        auto face = std::make_unique<Face>(font);
        if (FT_New_Face(library->handle, font.file.c_str(), 0, &face->handle)) {
            Log(fmt::format("There is no font {}; tools/install installs it.", font.file));
            continue;
        }
        FT_Set_Pixel_Sizes(face->handle, 0, letterSize * finer);
        faces.push_back(std::move(face));
    }
}

Glyphs::~Glyphs() = default;

Glyphs::Face* Glyphs::FaceOf(char32_t letter) {
    for (const auto& each : faces)
        if (FT_Get_Char_Index(each->handle, letter)) return each.get();
    return nullptr;
}

const Glyphs::Letter& Glyphs::Find(char32_t code) {
    const auto known = letters.find(code);
    if (known != letters.end()) return known->second;
    static const Font none;
    if (code < ' ') return letters.emplace(code, Letter{&none, 0.6f, true}).first->second;  // ends of lines, tabs
    Letter letter{&none, 0.6f, false};
    if (Face* face = FaceOf(code); face && !FT_Load_Char(face->handle, code, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) {
        const auto& slot = *face->handle->glyph;
        letter.font = &face->font;
        letter.advance = slot.linearHoriAdvance / 65536.0f / (letterSize * finer) + face->font.thicker * 1.2f;
        letter.blank = slot.outline.n_points == 0;
    } else if (!faces.empty()) Log(fmt::format("No font has the letter U+{:04X}.", std::uint32_t(code)));
    return letters.emplace(code, letter).first->second;
}

float Glyphs::Kerning(char32_t left, char32_t right) {
    const Face* face = FaceOf(right);
    if (!face || !FT_HAS_KERNING(face->handle)) return 0;
    FT_Vector move{};
    FT_Get_Kerning(face->handle, FT_Get_Char_Index(face->handle, left), FT_Get_Char_Index(face->handle, right),
                   FT_KERNING_UNFITTED, &move);
    return move.x / 64.0f / (letterSize * finer);
}

// The coverage with a border as wide as a distance field reaches, in whole pixels of that field.
static DistanceField WithBorder(const FT_Bitmap& bitmap) {
    constexpr int border = DistanceField::reach * finer;
    const glm::ivec2 size = (glm::ivec2(bitmap.width, bitmap.rows) + 2 * border + finer - 1) / finer * finer;
    std::vector<std::uint8_t> coverage(size.x * size.y);
    for (unsigned y = 0; y < bitmap.rows; ++y)
        std::copy_n(bitmap.buffer + y * bitmap.pitch, bitmap.width, &coverage[(y + border) * size.x + border]);
    return MakeDistanceField(coverage, size, finer);
}

static FT_Bitmap Gray(std::vector<std::uint8_t>& coverage, int size) {
    coverage.assign(size * size, 0);
    FT_Bitmap bitmap{};
    bitmap.rows = bitmap.width = bitmap.pitch = size;
    bitmap.buffer = coverage.data();
    bitmap.num_grays = 256;
    bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
    return bitmap;
}

static DistanceField Square(int size) {  // stands in for what is missing
    std::vector<std::uint8_t> coverage;
    FT_Bitmap bitmap = Gray(coverage, size * finer);
    for (int i = 0; i < size * finer * size * finer; ++i) coverage[i] = 255;
    return WithBorder(bitmap);
}

Glyphs::Drawing Glyphs::Draw(char32_t letter) {
    constexpr float em = letterSize * finer;
    constexpr int border = DistanceField::reach * finer;
    const Face* face = FaceOf(letter);
    if (!face || FT_Load_Char(face->handle, letter, FT_LOAD_RENDER | FT_LOAD_NO_HINTING)) {
        const float margin = float(DistanceField::reach) / letterSize;
        return {Square(letterSize / 2), {-margin, -margin}, {0.5f + margin, 0.5f + margin}};
    }
    const auto& slot = *face->handle->glyph;
    Drawing drawing{WithBorder(slot.bitmap), {}, {}};
    const glm::vec2 corner = glm::vec2(slot.bitmap_left - border, slot.bitmap_top + border) / em;  // upper left
    const glm::vec2 size = glm::vec2(drawing.field.size) / float(letterSize);
    drawing.min = {corner.x, corner.y - size.y};
    drawing.max = {corner.x + size.x, corner.y};
    return drawing;
}

// The file is long and we need little of it, so we only note where it tells about each icon.
void Glyphs::FindIcons() {
    std::ifstream file(iconFile);
    if (!file) Log("The icons are not installed; tools/install installs them.");
    std::streamoff place = 0;
    for (std::string line; std::getline(file, line);) {
        place += std::streamoff(line.size()) + 1;
        if (!line.ends_with("\": {")) continue;
        const std::size_t name = line.find('"') + 1;
        icons.emplace(line.substr(name, line.size() - name - 4), place);
    }
    icons.emplace("", 0);  // so that it is not read again
}

std::string Glyphs::FindPath(const std::string& icon) const {
    const auto found = icons.find(icon);
    if (found == icons.end()) return {};
    std::ifstream file(iconFile);
    std::string line;
    std::getline(file.seekg(found->second), line);
    const auto after = [&](std::string_view mark, char end) -> std::string {
        const std::size_t at = line.find(mark), start = at + mark.size();
        return at == line.npos ? "" : line.substr(start, line.find(end, start) - start);
    };
    const std::string parent = after("\"parent\": \"", '"');  // another name for the same
    return parent.empty() ? after(" d=\\\"", '\\') : FindPath(parent);
}

DistanceField Glyphs::DrawIcon(const std::string& name) {
    constexpr int inner = iconSize - 2 * DistanceField::reach;
    if (icons.empty()) FindIcons();
    Outline outline = ParseSvgPath(FindPath(name));
    if (outline.ends.empty()) {
        if (icons.size() > 1) Log(fmt::format("There is no icon {}.", name));
        return Square(inner);
    }
    std::vector<FT_Vector> points;  // in 1/64 pixel; icons are 512 wide
    for (const glm::vec2 each : outline.points)
        points.push_back({std::lround(each.x * inner * finer / 8), std::lround((512 - each.y) * inner * finer / 8)});
    FT_Outline shape{};
    shape.n_contours = outline.ends.size();
    shape.n_points = points.size();
    shape.points = points.data();
    shape.tags = reinterpret_cast<decltype(shape.tags)>(outline.tags.data());
    shape.contours = reinterpret_cast<decltype(shape.contours)>(outline.ends.data());
    std::vector<std::uint8_t> coverage;
    const FT_Bitmap bitmap = Gray(coverage, inner * finer);
    FT_Outline_Get_Bitmap(library->handle, &shape, &bitmap);
    return WithBorder(bitmap);
}
