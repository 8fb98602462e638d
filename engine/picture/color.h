#pragma once

#include "engine/base/value.h"

#include <glm/vec4.hpp>

#include <cstdint>

struct Color {
    std::uint8_t red = 255, green = 255, blue = 255, alpha = 255;

    bool operator==(const Color&) const = default;
};

void Read(const Value& from, Color& to, const Place& at);  // "DB4540", "DB454080", or a name of assets/look/paints.json
void Write(Value& to, const Color& from);                  // [red, green, blue, alpha], which Read takes as well

// As the graphics card gets it: 0 to 1, multiplied by its alpha. What glows adds its light to what is there.
glm::vec4 ToVector(Color color, bool glows = false);
