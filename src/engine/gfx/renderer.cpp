#include "engine/gfx/renderer.hpp"

void DrawList::add(Texture texture, const Effect& effect, const std::optional<Rect>& clip, const Quad* first,
                   size_t count) {
    const bool joins = !batches.empty() && batches.back().texture == texture &&
                       batches.back().effect == effect && batches.back().clip == clip;
    if (!joins) batches.push_back({texture, effect, clip, std::uint32_t(quads.size()), 0});
    quads.insert(quads.end(), first, first + count);
    batches.back().count += std::uint32_t(count);
}
