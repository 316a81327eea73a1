#include "server/client_view.hpp"

#include <algorithm>

void ClientView::confirm(std::int64_t number) {
    const auto known =
        std::find_if(beats.begin(), beats.end(), [=](const Beat& beat) { return beat.number == number; });
    // A reply of the time before may still be on its way, and bring back what was true then.
    if (known != beats.end() && known != beats.begin()) beats.erase(beats.begin(), known - 1);
}

void ClientView::beat(std::int64_t number, Snapshot record) {
    beats.push_back({number, std::move(record)});
    constexpr size_t most = 10;
    if (beats.size() <= most) return;
    beats[0].since.add(beats[1].since);
    beats.erase(beats.begin() + 1);
}

ChangedBelongings ClientView::unconfirmed() const {
    ChangedBelongings all;
    for (const Beat& beat : beats) all.add(beat.since);
    return all;
}
