#pragma once

#include <unordered_map>
#include <vector>

#include "engine/gfx/renderer.hpp"

// The upright rectangle round it.
Rect placeOf(const Quad& quad);

// Finds out which parts of the screen differ from one frame to the next. Where the same quads are drawn in
// the same order the picture is the same, so only the places of those that came, left or changed count.
class Changes {
public:
    // Compares with the list of the last call. The parts, in design pixels, may touch but don't overlap; none
    // when nothing has changed.
    const std::vector<Rect>& find(const DrawList& list, Size area);
    // Whatever shows this part of a texture has changed.
    void textureWritten(Texture texture, float u0, float v0, float u1, float v1);
    // The whole screen has changed.
    void forget() { known = false; }

private:
    // A quad's place on the screen, and all that makes up its look as one number.
    struct Drawn {
        std::uint64_t look;
        Rect place;
    };
    struct Written {
        Texture texture;
        float u0, v0, u1, v1;
    };

    void read(const DrawList& list);
    bool isWritten(const DrawList::Batch& batch, const Quad& quad) const;
    void compare();
    void mark(const Rect& place);
    void collectParts();

    bool known = false;
    Size area;
    std::vector<Drawn> last, now;
    std::vector<Written> written;
    std::vector<Rect> rewritten;                       // places of quads whose texture has changed
    std::unordered_map<std::uint64_t, size_t> places;  // in `now`, by look
    int columns = 0, rows = 0;
    std::vector<char> tiles;
    std::vector<Rect> parts;
};
