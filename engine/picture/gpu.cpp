#include "engine/picture/gpu.h"

#include <epoxy/gl.h>
#include <fmt/format.h>
#include <png.h>

#include <stdexcept>

void SavePng(const std::string& file, const Pixels& pixels) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.format = PNG_FORMAT_RGBA;
    image.width = static_cast<png_uint_32>(pixels.size.x);
    image.height = static_cast<png_uint_32>(pixels.size.y);
    if (!png_image_write_to_file(&image, file.c_str(), 0, pixels.bytes.data(), 0, nullptr))
        throw std::runtime_error(fmt::format("{}: {}", file, image.message));
}

static unsigned Make(void (*generate)(int count, unsigned* ids)) {
    unsigned id;
    generate(1, &id);
    return id;
}

static GpuHandle NewBuffer() {
    return {Make([](int count, unsigned* ids) { glGenBuffers(count, ids); }),
            [](unsigned id) { glDeleteBuffers(1, &id); }};
}

static GpuHandle NewLayout() {
    return {Make([](int count, unsigned* ids) { glGenVertexArrays(count, ids); }),
            [](unsigned id) { glDeleteVertexArrays(1, &id); }};
}

static GpuHandle Compile(GLenum kind, const std::string& code) {
    GpuHandle shader(glCreateShader(kind), [](unsigned id) { glDeleteShader(id); });
    const char* parts[] = {"#version 330 core\n", code.c_str()};
    glShaderSource(shader, 2, parts, nullptr);
    glCompileShader(shader);
    GLint good;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    char problem[2000];
    glGetShaderInfoLog(shader, sizeof problem, nullptr, problem);
    throw std::runtime_error(problem);
}

Program::Program(const std::string& vertexCode, const std::string& fragmentCode)
    : id(glCreateProgram(), [](unsigned program) { glDeleteProgram(program); }) {
    const GpuHandle vertex = Compile(GL_VERTEX_SHADER, vertexCode);
    const GpuHandle fragment = Compile(GL_FRAGMENT_SHADER, fragmentCode);
    glAttachShader(id, vertex);
    glAttachShader(id, fragment);
    glLinkProgram(id);
    GLint good;
    glGetProgramiv(id, GL_LINK_STATUS, &good);
    if (good) return;
    char problem[2000];
    glGetProgramInfoLog(id, sizeof problem, nullptr, problem);
    throw std::runtime_error(problem);
}

void Program::Use() const { glUseProgram(id); }
int Program::Find(const char* uniform) const { return glGetUniformLocation(id, uniform); }
void Program::Set(const char* uniform, int value) const { glUniform1i(Find(uniform), value); }
void Program::Set(const char* uniform, float value) const { glUniform1f(Find(uniform), value); }
void Program::Set(const char* uniform, glm::vec2 value) const { glUniform2fv(Find(uniform), 1, &value[0]); }
void Program::Set(const char* uniform, glm::vec3 value) const { glUniform3fv(Find(uniform), 1, &value[0]); }
void Program::Set(const char* uniform, glm::vec4 value) const { glUniform4fv(Find(uniform), 1, &value[0]); }

namespace {
struct PixelFormat {
    GLint stored;
    GLenum parts, type;
};
}

// By Texture::Kind.
static const PixelFormat formats[] = {
    {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE},
    {GL_R8, GL_RED, GL_UNSIGNED_BYTE},
    {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT},
    {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT},
};

Texture::Texture(glm::ivec2 size, Kind kind, const void* pixels, bool smooth)
    : size(size),
      kind(kind),
      id(Make([](int count, unsigned* ids) { glGenTextures(count, ids); }),
         [](unsigned texture) { glDeleteTextures(1, &texture); }) {
    const PixelFormat& format = formats[static_cast<int>(kind)];
    glBindTexture(GL_TEXTURE_2D, id);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, format.stored, size.x, size.y, 0, format.parts, format.type, pixels);
    const GLint filter = smooth && kind != Kind::Depth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

void Texture::Write(glm::ivec2 at, glm::ivec2 part, const void* pixels) {
    const PixelFormat& format = formats[static_cast<int>(kind)];
    glBindTexture(GL_TEXTURE_2D, id);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, at.x, at.y, part.x, part.y, format.parts, format.type, pixels);
}

void Texture::Bind(int unit) const {
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, id);
    glActiveTexture(GL_TEXTURE0);
}

Framebuffer::Framebuffer(glm::ivec2 size, bool withDepth, bool smooth)
    : Target(size, {Make([](int count, unsigned* ids) { glGenFramebuffers(count, ids); }),
                    [](unsigned framebuffer) { glDeleteFramebuffers(1, &framebuffer); }}),
      picture(size, Texture::Kind::Color, nullptr, smooth) {
    hasDepth = withDepth;
    glBindFramebuffer(GL_FRAMEBUFFER, id);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture.id, 0);
    if (withDepth) {
        depth.emplace_back(size, Texture::Kind::Depth);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth.front().id, 0);
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error(fmt::format("no framebuffer of {} x {} pixels", size.x, size.y));
}

static GpuHandle NewSamples(GLenum format, glm::ivec2 size) {
    GpuHandle samples(Make([](int count, unsigned* ids) { glGenRenderbuffers(count, ids); }),
                      [](unsigned id) { glDeleteRenderbuffers(1, &id); });
    glBindRenderbuffer(GL_RENDERBUFFER, samples);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, 4, format, size.x, size.y);
    return samples;
}

SmoothTarget::SmoothTarget(glm::ivec2 size)
    : Target(size, {Make([](int count, unsigned* ids) { glGenFramebuffers(count, ids); }),
                    [](unsigned framebuffer) { glDeleteFramebuffers(1, &framebuffer); }}),
      color(NewSamples(GL_RGBA8, size)),
      depth(NewSamples(GL_DEPTH_COMPONENT24, size)) {
    hasDepth = true;
    glBindFramebuffer(GL_FRAMEBUFFER, id);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error(fmt::format("no smooth target of {} x {} pixels", size.x, size.y));
}

void Target::Use() const {
    glBindFramebuffer(GL_FRAMEBUFFER, id);
    glViewport(0, 0, size.x, size.y);
    (hasDepth ? glEnable : glDisable)(GL_DEPTH_TEST);
}

void Target::Clear(glm::vec4 color) const {
    Use();
    glClearColor(color.r, color.g, color.b, color.a);
    glClear(GL_COLOR_BUFFER_BIT | (hasDepth ? GL_DEPTH_BUFFER_BIT : 0u));
}

Pixels Target::Read() const {
    const std::size_t row = static_cast<std::size_t>(size.x) * 4;
    std::vector<std::uint8_t> upsideDown(row * static_cast<std::size_t>(size.y));
    glBindFramebuffer(GL_READ_FRAMEBUFFER, id);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.data());
    Pixels pixels{size};
    pixels.bytes.reserve(upsideDown.size());
    for (auto end = upsideDown.end(); end != upsideDown.begin(); end -= static_cast<std::ptrdiff_t>(row))
        pixels.bytes.insert(pixels.bytes.end(), end - static_cast<std::ptrdiff_t>(row), end);
    return pixels;
}

void Target::CopyTo(const Target& other, glm::ivec2 at, glm::ivec2 newSize) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, id);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other.id);
    glBlitFramebuffer(0, 0, size.x, size.y, at.x, at.y, at.x + newSize.x, at.y + newSize.y, GL_COLOR_BUFFER_BIT,
                      newSize == size ? GL_NEAREST : GL_LINEAR);
}

Rectangles::Rectangles(int vectorsEach) : layout(NewLayout()), buffer(NewBuffer()) {
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    for (int i = 0; i < vectorsEach; ++i) {
        const auto index = static_cast<GLuint>(i);
        const std::size_t offset = index * sizeof(glm::vec4);
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, 4, GL_FLOAT, GL_FALSE, vectorsEach * static_cast<int>(sizeof(glm::vec4)),
                              reinterpret_cast<const void*>(offset));
        glVertexAttribDivisor(index, 1);
    }
}

void Rectangles::DrawBytes(const void* data, std::size_t count, std::size_t bytesEach) {
    if (count == 0) return;
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(count * bytesEach), data, GL_STREAM_DRAW);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(count));
}

Triangles::Triangles(const std::vector<int>& parts, const void* vertices, std::size_t bytes,
                     const std::vector<std::uint32_t>& corners)
    : layout(NewLayout()),
      vertexBuffer(NewBuffer()),
      cornerBuffer(NewBuffer()),
      count(static_cast<int>(corners.size())) {
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(bytes), vertices, GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, cornerBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(std::uint32_t)),
                 corners.data(), GL_STATIC_DRAW);
    int floatsEach = 0;
    for (const int part : parts) floatsEach += part;
    std::size_t offset = 0;
    for (GLuint index = 0; index < parts.size(); ++index) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, parts[index], GL_FLOAT, GL_FALSE, floatsEach * static_cast<int>(sizeof(float)),
                              reinterpret_cast<const void*>(offset * sizeof(float)));
        offset += static_cast<std::size_t>(parts[index]);
    }
}

void Triangles::Draw() const {
    glBindVertexArray(layout);
    glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT, nullptr);
}

void DrawWithin(glm::ivec2 low, glm::ivec2 size) {
    (size.x > 0 ? glEnable : glDisable)(GL_SCISSOR_TEST);
    glScissor(low.x, low.y, size.x, size.y);
}

void SetBlend(Blend blend) {
    // By Blend.
    static const std::pair<GLenum, GLenum> factors[] = {
        {GL_ONE, GL_ZERO}, {GL_ONE, GL_ONE_MINUS_SRC_ALPHA}, {GL_ZERO, GL_SRC_COLOR}, {GL_DST_COLOR, GL_ONE}};
    (blend == Blend::None ? glDisable : glEnable)(GL_BLEND);
    const auto [source, target] = factors[static_cast<int>(blend)];
    if (blend == Blend::Over) glBlendFunc(source, target);
    else glBlendFuncSeparate(source, target, GL_ZERO, GL_ONE);  // light and shadow make nothing solid
}
