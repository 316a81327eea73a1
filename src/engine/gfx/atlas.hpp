#pragma once

#include <memory>
#include <vector>

#include "engine/gfx/renderer.hpp"

// A part of a texture. Its place is given back when the last holder lets go.
struct Region {
    Texture texture = 0;
    float u0 = 0, v0 = 0, u1 = 0, v1 = 0;  // upper left and lower right
};
using RegionRef = std::shared_ptr<const Region>;

// Packs pictures and letters into a few large textures, so that a screen is drawn with a few calls. Large
// pictures get a texture of their own.
class Atlas {
public:
    explicit Atlas(Renderer& renderer) : renderer(renderer) {}
    ~Atlas();
    Atlas(const Atlas&) = delete;
    Atlas& operator=(const Atlas&) = delete;

    RegionRef add(int width, int height, const std::uint8_t* pixels);
    // Before a scene with many figures is built: what comes now shall lie on one texture. Begins another one
    // when the present one is more than half full.
    void makeRoom();
    // Pixels for one of the design, in pictures that come from now on: they get pages of their own.
    void setDensity(int pixels);
    // A white dot for plain colours.
    RegionRef whiteDot();
    void forgetDot();
    // Forgets pages on which nothing is left, but for so many.
    void dropEmptyPages(int spared = 0);
    // What the textures take on the graphics card.
    size_t bytes() const;

private:
    struct Page;

    void startPage();
    RegionRef addAlone(int width, int height, const std::uint8_t* pixels);
    RegionRef addToPage(Page& page, int width, int height, const std::uint8_t* pixels);
    void write(const Page& page, int left, int top, int width, int height, const std::uint8_t* pixels);

    Renderer& renderer;
    std::vector<std::shared_ptr<Page>> pages;
    std::shared_ptr<size_t> aloneBytes = std::make_shared<size_t>(0);
    // Regions may outlive the atlas at the end of the program; then their textures are gone already.
    std::shared_ptr<char> life = std::make_shared<char>();
    int density = 1;
    RegionRef dotSquare, dot;  // the dot is the middle of the square
};
