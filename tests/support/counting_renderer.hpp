#pragma once

#include <set>

#include "engine/gfx/renderer.hpp"

// Draws nothing and remembers what a frame would have cost.
class CountingRenderer : public Renderer {
public:
    bool shows() const override { return shown; }
    Texture createTexture(int, int) override {
        textures.insert(++last);
        return last;
    }
    void writeTexture(Texture, int, int, int, int, const std::uint8_t*) override { ++writes; }
    void deleteTexture(Texture texture) override { textures.erase(texture); }
    void draw(const DrawList& list, Size, bool changed) override {
        calls = int(list.batches.size());
        quads = int(list.quads.size());
        uploads += changed;
    }

    bool shown = false;  // whether pictures are decoded
    int calls = 0, quads = 0, uploads = 0, writes = 0;
    std::set<Texture> textures;

private:
    Texture last = 0;
};
