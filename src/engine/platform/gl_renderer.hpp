#pragma once

#include <unordered_map>

#include "engine/gfx/renderer.hpp"
#include "engine/screen.hpp"

// Draws with OpenGL ES 2 into the current context. Most quads need one small program; those with a colour
// effect have another, as it costs twice the time.
class GlRenderer : public Renderer {
public:
    explicit GlRenderer(const Screen& screen);
    ~GlRenderer() override;

    bool shows() const override { return true; }
    Texture createTexture(int width, int height) override;
    void writeTexture(Texture texture, int x, int y, int width, int height,
                      const std::uint8_t* pixels) override;
    void deleteTexture(Texture texture) override;
    void draw(const DrawList& list, Size size) override;

    // The device's pixels, rows of red, green, blue, alpha from the top.
    std::vector<std::uint8_t> readPixels() const;

private:
    struct Program {
        unsigned id = 0;
        int scale = -1, effect = -1;
    };
    Program link(const char* fragmentShader) const;

    const Screen& screen;
    Program plain, effects;
    unsigned vertices = 0, indices = 0;
};
