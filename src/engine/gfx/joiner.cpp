#include "engine/gfx/joiner.hpp"

#include "engine/gfx/changes.hpp"

const DrawList& Joiner::join(const DrawList& list, Size area) {
    runs.clear();
    groups.clear();
    const auto at = [](float place, float length) {
        return std::clamp(int(place / length * fields), 0, fields - 1);
    };
    for (const DrawList::Batch& batch : list.batches) {
        Cover cover{};
        for (std::uint32_t i = batch.first; i < batch.first + batch.count; ++i) {
            const Rect place = placeOf(list.quads[i]);
            const std::uint64_t across = (std::uint64_t(2) << at(place.right(), area.width)) -
                                         (std::uint64_t(1) << at(place.x, area.width));
            for (int row = at(place.y, area.height), last = at(place.top(), area.height); row <= last; ++row)
                cover[size_t(row)] |= across;
        }
        const int run = int(runs.size());
        runs.push_back({&batch, -1});
        const auto fits = [&](const Group& group) {
            const DrawList::Batch& other = *runs[size_t(group.first)].batch;
            return other.texture == batch.texture && other.effect == batch.effect && other.clip == batch.clip;
        };
        const auto overlaps = [&](const Group& group) {
            for (size_t row = 0; row < fields; ++row)
                if ((group.cover[row] & cover[row]) != 0) return true;
            return false;
        };
        auto home = groups.rbegin();
        while (home != groups.rend() && !fits(*home) && !overlaps(*home)) ++home;
        if (home == groups.rend() || !fits(*home)) {
            groups.push_back({cover, run, run});
            continue;
        }
        for (size_t row = 0; row < fields; ++row) home->cover[row] |= cover[row];
        runs[size_t(home->last)].next = run;
        home->last = run;
    }
    joined.clear();
    for (const Group& group : groups)
        for (int run = group.first; run >= 0; run = runs[size_t(run)].next) {
            const DrawList::Batch& batch = *runs[size_t(run)].batch;
            joined.add(batch.texture, batch.effect, batch.clip, &list.quads[batch.first], batch.count);
        }
    return joined;
}
