#include "app/stage.h"
#include "engine/picture/studio.h"

#include <fmt/format.h>

#include <chrono>

// Shows figures from eight sides on one sheet, twice as large as the game draws them:
//     figure_sheet sheet.png toadstool knight hero:attack

static void Paste(Pixels& sheet, const Pixels& picture, glm::ivec2 at, bool multiply) {
    for (int y = 0; y < picture.size.y; ++y)
        for (int x = 0; x < picture.size.x; ++x) {
            const glm::ivec2 place = at + glm::ivec2(x, y);
            if (place.x < 0 || place.y < 0 || place.x >= sheet.size.x || place.y >= sheet.size.y) continue;
            std::uint8_t* to = &sheet.bytes[static_cast<std::size_t>(place.y * sheet.size.x + place.x) * 4];
            const std::uint8_t* from = &picture.bytes[static_cast<std::size_t>(y * picture.size.x + x) * 4];
            for (int i = 0; i < 3; ++i)
                to[i] = static_cast<std::uint8_t>(multiply ? to[i] * from[i] / 255
                                                           : from[i] + to[i] * (255 - from[3]) / 255);
        }
}

using namespace Workshop;

int main(int count, char** arguments) {
    if (count < 3) return fmt::print(stderr, "figure_sheet sheet.png FIGURE...\n"), 1;
    const Stage stage({.picture = {1, 1}});
    const Recipes recipes;
    Studio studio;
    constexpr int cell = 240;
    Pixels sheet{{8 * cell, (count - 2) * cell}};
    sheet.bytes.assign(static_cast<std::size_t>(sheet.size.x * sheet.size.y * 4), 255);
    for (std::size_t i = 0; i < sheet.bytes.size(); i += 4) {
        sheet.bytes[i] = 0xA3;
        sheet.bytes[i + 1] = 0xC2;
        sheet.bytes[i + 2] = 0x97;
    }
    for (int row = 0; row + 2 < count; ++row) {
        const std::string name = arguments[row + 2];
        const FigureName figure = SplitFigure(name);
        const auto start = std::chrono::steady_clock::now();
        const Sitter sitter(recipes.Build(figure.recipe, figure.pose));
        const auto ready = std::chrono::steady_clock::now();
        for (int column = 0; column < 8; ++column) {
            const Photo photo = studio.Print({sitter, column * headings / 8});
            const glm::ivec2 foot(column * cell + cell / 2, row * cell + cell * 3 / 4);
            const glm::vec2 corner(photo.figureView.low.x, -photo.figureView.high.y);
            Paste(sheet, photo.figure, foot + glm::ivec2(corner * photoScale), false);
        }
        const auto end = std::chrono::steady_clock::now();
        const std::chrono::duration<double, std::milli> light = ready - start, photos = end - ready;
        fmt::print("{}: {:.1f} ms for its light, {:.1f} ms a photograph\n", name, light.count(), photos.count() / 8);
    }
    SavePng(arguments[1], sheet);
}
