#include "engine/platform/gl_renderer.hpp"

#include <GLES2/gl2.h>

#include <cmath>
#include <cstddef>
#include <cstring>

#include "core/log.hpp"

// Indices have 16 bits, so this many quads go into one call.
constexpr std::uint32_t quadsPerCall = 16384;

constexpr const char* vertexShader = R"(
attribute vec2 place;
attribute vec2 texturePlace;
attribute vec4 color;
uniform vec2 scale;
varying vec2 at;
varying vec4 tint;
void main() {
    gl_Position = vec4(place * scale - 1.0, 0.0, 1.0);
    at = texturePlace;
    tint = color;
})";

constexpr const char* plainShader = R"(
precision mediump float;
uniform sampler2D picture;
varying vec2 at;
varying vec4 tint;
void main() { gl_FragColor = texture2D(picture, at) * tint; })";

// Turns the hue about the grey axis, then scales the distance from grey, then lightens.
constexpr const char* effectShader = R"(
precision mediump float;
uniform sampler2D picture;
uniform vec3 effect;
varying vec2 at;
varying vec4 tint;
void main() {
    vec4 pixel = texture2D(picture, at) * tint;
    vec3 color = pixel.rgb;
    float c = cos(effect.x), s = sin(effect.x);
    vec3 axis = vec3(0.57735);
    color = color * c + cross(axis, color) * s + axis * dot(axis, color) * (1.0 - c);
    float grey = dot(color, vec3(0.299, 0.587, 0.114));
    color = mix(vec3(grey), color, 1.0 + effect.y);
    color = effect.z > 0.0 ? mix(color, vec3(pixel.a), effect.z) : color * (1.0 + effect.z);
    float most = tint.a > 0.0 ? pixel.a : 1.0;  // light has no alpha
    gl_FragColor = vec4(clamp(color, 0.0, most), pixel.a);
})";

static GLuint compile(GLenum kind, const char* source) {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (!compiled) {
        char reason[512] = "";
        glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
        Log::warn("shader: {}", reason);
    }
    return shader;
}

GlRenderer::Program GlRenderer::link(const char* fragmentShader) const {
    Program program;
    program.id = glCreateProgram();
    const GLuint shaders[] = {compile(GL_VERTEX_SHADER, vertexShader),
                              compile(GL_FRAGMENT_SHADER, fragmentShader)};
    for (const GLuint shader : shaders) {
        glAttachShader(program.id, shader);
        glDeleteShader(shader);
    }
    glBindAttribLocation(program.id, 0, "place");
    glBindAttribLocation(program.id, 1, "texturePlace");
    glBindAttribLocation(program.id, 2, "color");
    glLinkProgram(program.id);
    program.scale = glGetUniformLocation(program.id, "scale");
    program.effect = glGetUniformLocation(program.id, "effect");
    return program;
}

GlRenderer::GlRenderer(const Screen& screen)
    : screen(screen), plain(link(plainShader)), effects(link(effectShader)) {
    std::vector<std::uint16_t> corners;
    corners.reserve(quadsPerCall * 6);
    for (std::uint32_t quad = 0; quad < quadsPerCall; ++quad)
        for (const std::uint32_t corner : {0, 1, 2, 2, 1, 3})
            corners.push_back(std::uint16_t(quad * 4 + corner));
    glGenBuffers(1, &indices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(corners.size() * sizeof corners[0]), corners.data(),
                 GL_STATIC_DRAW);
    glGenBuffers(1, &vertices);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
}

GlRenderer::~GlRenderer() {
    glDeleteBuffers(1, &vertices);
    glDeleteBuffers(1, &indices);
    glDeleteProgram(plain.id);
    glDeleteProgram(effects.id);
}

Texture GlRenderer::createTexture(int width, int height) {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return texture;
}

void GlRenderer::writeTexture(Texture texture, int x, int y, int width, int height,
                              const std::uint8_t* pixels) {
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

void GlRenderer::deleteTexture(Texture texture) { glDeleteTextures(1, &texture); }

void GlRenderer::draw(const DrawList& list, Size size) {
    const Rect area = screen.toDevice({0, 0, size.width, size.height});
    const Size device = screen.deviceSize();
    const auto pixel = [](float value) { return GLint(std::lround(value)); };
    glDisable(GL_SCISSOR_TEST);
    glViewport(0, 0, pixel(device.width), pixel(device.height));
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glViewport(pixel(area.x), pixel(device.height - area.top()), pixel(area.width), pixel(area.height));

    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list.quads.size() * sizeof(Quad)), list.quads.data(),
                 GL_STREAM_DRAW);
    for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);

    const Program* used = nullptr;
    const Rect whole{0, 0, size.width, size.height};
    for (const DrawList::Batch& batch : list.batches) {
        const Program& program = batch.effect.none() ? plain : effects;
        if (&program != used) {
            used = &program;
            glUseProgram(program.id);
            glUniform2f(program.scale, 2 / size.width, 2 / size.height);
        }
        if (!batch.effect.none())
            glUniform3f(program.effect, batch.effect.hue * float(M_PI) / 180, batch.effect.saturation,
                        batch.effect.lightness);
        const Rect seen = screen.toDevice(batch.clip ? batch.clip->intersection(whole) : whole);
        glEnable(GL_SCISSOR_TEST);
        glScissor(pixel(seen.x), pixel(device.height - seen.top()), pixel(seen.width), pixel(seen.height));
        glBindTexture(GL_TEXTURE_2D, batch.texture);
        for (std::uint32_t done = 0; done < batch.count; done += quadsPerCall) {
            const size_t first = size_t(batch.first + done) * sizeof(Quad);
            const auto at = [first](size_t offset) { return reinterpret_cast<const void*>(first + offset); };
            glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, x)));
            glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, u)));
            glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, r)));
            glDrawElements(GL_TRIANGLES, GLsizei(std::min(batch.count - done, quadsPerCall) * 6),
                           GL_UNSIGNED_SHORT, nullptr);
        }
    }
}

std::vector<std::uint8_t> GlRenderer::readPixels() const {
    const auto width = size_t(screen.deviceSize().width), height = size_t(screen.deviceSize().height);
    std::vector<std::uint8_t> pixels(width * height * 4), upright(pixels.size());
    glReadPixels(0, 0, GLsizei(width), GLsizei(height), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (size_t row = 0; row < height; ++row)
        std::memcpy(&upright[row * width * 4], &pixels[(height - 1 - row) * width * 4], width * 4);
    return upright;
}
