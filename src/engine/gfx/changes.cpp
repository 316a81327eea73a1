#include "engine/gfx/changes.hpp"

#include <cstring>

// Small enough to leave out what stands still, large enough that a frame has few parts.
constexpr float tile = 32;

Rect placeOf(const Quad& quad) {
    const auto& [a, b, c, d] = quad.corners;
    const float left = std::min(std::min(a.x, b.x), std::min(c.x, d.x)),
                foot = std::min(std::min(a.y, b.y), std::min(c.y, d.y));
    return {left, foot, std::max(std::max(a.x, b.x), std::max(c.x, d.x)) - left,
            std::max(std::max(a.y, b.y), std::max(c.y, d.y)) - foot};
}

static std::uint64_t mix(std::uint64_t sum, std::uint64_t value) {
    sum = (sum ^ value) * 0x9E3779B97F4A7C15u;
    return sum ^ (sum >> 29);
}

template <class Value>
static std::uint64_t mixAll(std::uint64_t sum, const Value& value) {
    static_assert(std::is_trivially_copyable_v<Value> && sizeof value % 4 == 0);
    const auto* bytes = reinterpret_cast<const char*>(&value);
    size_t i = 0;
    for (std::uint64_t word = 0; i + 8 <= sizeof value; i += 8) {
        std::memcpy(&word, bytes + i, 8);
        sum = mix(sum, word);
    }
    std::uint32_t rest = 0;
    if (i < sizeof value) std::memcpy(&rest, bytes + i, 4);
    return mix(sum, rest);
}

void Changes::textureWritten(Texture texture, float u0, float v0, float u1, float v1) {
    written.push_back({texture, u0, v0, u1, v1});
}

bool Changes::isWritten(const DrawList::Batch& batch, const Quad& quad) const {
    const Vertex &low = quad.corners[0], &high = quad.corners[3];
    const auto [left, right] = std::minmax(low.u, high.u);
    const auto [top, bottom] = std::minmax(low.v, high.v);
    return std::any_of(written.begin(), written.end(),
                       [&, left = left, right = right, top = top, bottom = bottom](const Written& part) {
                           return part.texture == batch.texture && left <= part.u1 && right >= part.u0 &&
                                  top <= part.v1 && bottom >= part.v0;
                       });
}

void Changes::read(const DrawList& list) {
    now.clear();
    rewritten.clear();
    const Rect whole{0, 0, area.width, area.height};
    for (const DrawList::Batch& batch : list.batches) {
        std::uint64_t common = mixAll(batch.texture, batch.effect);
        const Rect clip = batch.clip ? batch.clip->intersection(whole) : whole;
        if (batch.clip) common = mixAll(common, clip);
        for (std::uint32_t i = batch.first; i < batch.first + batch.count; ++i) {
            const Quad& quad = list.quads[i];
            const Rect place = placeOf(quad).intersection(clip);
            if (place.width <= 0 || place.height <= 0) continue;
            now.push_back({mixAll(common, quad), place});
            if (!written.empty() && isWritten(batch, quad)) rewritten.push_back(place);
        }
    }
    written.clear();
}

const std::vector<Rect>& Changes::find(const DrawList& list, Size size) {
    if (!(size == area)) known = false;
    area = size;
    std::swap(last, now);
    read(list);
    columns = int(std::ceil(area.width / tile));
    rows = int(std::ceil(area.height / tile));
    tiles.assign(size_t(columns) * size_t(rows), known ? 0 : 1);
    if (known) compare();
    for (const Rect& place : rewritten) mark(place);
    known = true;
    collectParts();
    return parts;
}

// Walks through both lists. Where they part, it looks for the nearest place from which they go on alike.
void Changes::compare() {
    places.clear();
    size_t i = 0, j = 0;
    while (i < last.size() || j < now.size()) {
        if (i < last.size() && j < now.size() && last[i].look == now[j].look) {
            ++i;
            ++j;
            continue;
        }
        if (places.empty())
            for (size_t k = now.size(); k-- > j;) places[now[k].look] = k;
        size_t endLast = last.size(), endNow = now.size();
        for (size_t k = i; k < last.size() && k - i < endLast - i + endNow - j; ++k) {
            const auto found = places.find(last[k].look);
            if (found == places.end() || found->second < j) continue;
            if (k - i + found->second - j >= endLast - i + endNow - j) continue;
            endLast = k;
            endNow = found->second;
        }
        for (; i < endLast; ++i) mark(last[i].place);
        for (; j < endNow; ++j) mark(now[j].place);
    }
}

void Changes::mark(const Rect& place) {
    const auto at = [](float from, int most) {
        return std::clamp(int(std::floor(from / tile)), 0, most - 1);
    };
    for (int y = at(place.y, rows), top = at(place.top(), rows); y <= top; ++y)
        for (int x = at(place.x, columns), right = at(place.right(), columns); x <= right; ++x)
            tiles[size_t(y) * size_t(columns) + size_t(x)] = 1;
}

// Joins the marked tiles into rectangles: as wide as they go, then as high.
void Changes::collectParts() {
    parts.clear();
    const auto isMarked = [this](int x, int y) {
        return tiles[size_t(y) * size_t(columns) + size_t(x)] != 0;
    };
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x) {
            if (!isMarked(x, y)) continue;
            int right = x, top = y + 1;
            while (right < columns && isMarked(right, y)) ++right;
            const auto isRowMarked = [&](int row) {
                for (int column = x; column < right; ++column)
                    if (!isMarked(column, row)) return false;
                return true;
            };
            while (top < rows && isRowMarked(top)) ++top;
            for (int row = y; row < top; ++row)
                std::fill_n(tiles.begin() + row * columns + x, right - x, char(0));
            const Rect part{float(x) * tile, float(y) * tile, float(right - x) * tile, float(top - y) * tile};
            parts.push_back(part.intersection({0, 0, area.width, area.height}));
        }
}
