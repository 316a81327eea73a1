#pragma once

#include <array>

#include "engine/gfx/renderer.hpp"

// Brings the quads of a frame together by texture, where nothing that they overlap lies between: the picture
// stays the same and takes fewer calls. Names, bars and figures side by side would else take turns.
class Joiner {
public:
    const DrawList& join(const DrawList& list, Size area);

private:
    // Which fields of the screen are covered, a bit each.
    static constexpr int fields = 48;
    using Cover = std::array<std::uint64_t, fields>;

    struct Run {
        const DrawList::Batch* batch;
        int next;  // of the same group, -1 after the last
    };
    struct Group {
        Cover cover;
        int first, last;  // runs
    };

    std::vector<Run> runs;
    std::vector<Group> groups;
    DrawList joined;
};
