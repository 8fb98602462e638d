#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

// Small owners for what lives on the graphics card. They need a current OpenGL context (engine/system/window.h), and
// end with it. Whoever draws sets what he needs: program, blending, textures; nobody relies on what another has left.

// A picture in memory: red, green, blue, alpha for each pixel, the top row first.
struct Pixels {
    glm::ivec2 size{0, 0};
    std::vector<std::uint8_t> bytes = {};
};
void SavePng(const std::string& file, const Pixels& pixels);  // throws when it cannot write

// The number of an object on the graphics card, and how to free it.
class GpuHandle {
public:
    using Free = void (*)(unsigned id);

    GpuHandle(unsigned id, Free free) : id(id), free(free) {}
    GpuHandle(GpuHandle&& other) noexcept : id(std::exchange(other.id, 0)), free(other.free) {}
    GpuHandle& operator=(GpuHandle&& other) noexcept {
        std::swap(id, other.id);
        std::swap(free, other.free);
        return *this;
    }
    ~GpuHandle() {
        if (id) free(id);
    }
    operator unsigned() const { return id; }

private:
    unsigned id;
    Free free;
};

class Program {
public:
    Program(const std::string& vertexCode, const std::string& fragmentCode);  // without the #version line

    void Use() const;  // before any Set
    void Set(const char* uniform, int value) const;
    void Set(const char* uniform, float value) const;
    void Set(const char* uniform, glm::vec2 value) const;
    void Set(const char* uniform, glm::vec3 value) const;
    void Set(const char* uniform, glm::vec4 value) const;

private:
    int Find(const char* uniform) const;

    GpuHandle id;
};

class Texture {
public:
    enum class Kind { Color, Gray, Light, Depth };  // 4 bytes, 1 byte, 4 half floats a pixel

    // The first row of `pixels` is the one at v = 0, so a Pixels appears upside down unless v is turned.
    Texture(glm::ivec2 size, Kind kind = Kind::Color, const void* pixels = nullptr, bool smooth = true);

    void Write(glm::ivec2 at, glm::ivec2 size, const void* pixels);  // a part of it
    void Bind(int unit = 0) const;                                   // for a sampler that is set to `unit`

    glm::ivec2 size;
    Kind kind;
    GpuHandle id;
};

// Whatever can be drawn into: the window itself, or a Framebuffer. (0, 0) is its lower left.
class Target {
public:
    explicit Target(glm::ivec2 windowSize) : Target(windowSize, {0, nullptr}) {}

    void Use() const;                                                        // all drawing goes here
    void Clear(glm::vec4 color) const;                                       // with its depth
    Pixels Read() const;                                                     // waits for the graphics card
    void CopyTo(const Target& other, glm::ivec2 at, glm::ivec2 size) const;  // may change its size

    glm::ivec2 size;

protected:
    Target(glm::ivec2 size, GpuHandle id) : size(size), id(std::move(id)) {}

    GpuHandle id;
    bool hasDepth = false;
};

// A picture that can be drawn into, and then used as a texture.
class Framebuffer : public Target {
public:
    explicit Framebuffer(glm::ivec2 size, bool withDepth = false, bool smooth = true);

    Texture picture;

private:
    std::vector<Texture> depth;  // one or none
};

// Can only be drawn into. Its edges become smooth when it is copied to a target, at its own size.
class SmoothTarget : public Target {
public:
    explicit SmoothTarget(glm::ivec2 size);

private:
    GpuHandle color, depth;
};

// Draws many rectangles with one call. T is a struct of glm::vec4, one for each rectangle; the vertex shader gets them
// as attributes 0, 1, 2 ..., and in gl_VertexID & 1 and gl_VertexID >> 1 which corner it is.
class Rectangles {
public:
    explicit Rectangles(int vectorsEach);

    template <class T>
    void Draw(const std::vector<T>& all) {
        DrawBytes(all.data(), all.size(), sizeof(T));
    }

private:
    void DrawBytes(const void* data, std::size_t count, std::size_t bytesEach);

    GpuHandle layout, buffer;
};

// Triangles whose corners are structs of floats: attribute 0 has the first parts[0] of them, and so on.
class Triangles {
public:
    template <class Vertex>
    Triangles(const std::vector<int>& parts, const std::vector<Vertex>& vertices,
              const std::vector<std::uint32_t>& corners)
        : Triangles(parts, vertices.data(), vertices.size() * sizeof(Vertex), corners) {}

    void Draw() const;

private:
    Triangles(const std::vector<int>& parts, const void* vertices, std::size_t bytes,
              const std::vector<std::uint32_t>& corners);

    GpuHandle layout, vertexBuffer, cornerBuffer;
    int count;
};

// Until it is called without a size, nothing beyond this part of the target changes.
void DrawWithin(glm::ivec2 low = {0, 0}, glm::ivec2 size = {0, 0});

// How what is drawn mixes with what is there. Colours are multiplied by their alpha beforehand; Over with an alpha of 0
// and a colour adds light, so one call can draw both.
enum class Blend { None, Over, Multiply, Lamp };  // Lamp brightens what is there by the colour
void SetBlend(Blend blend);
