#pragma once

#include <map>
#include <string>
#include <utility>

#include "core/time_utils.hpp"

// How often something is done from each address in a period, so that one machine doesn't fill the world's
// disk.
class AddressLimit {
public:
    AddressLimit(Seconds period, int most) : period(period), most(most) {}

    // Counts it once more, unless it was done that often. An empty address is this machine's own: it may.
    bool allows(const std::string& from, Seconds now) {
        if (std::exchange(present, now / period) != now / period) counts.clear();
        return from.empty() || ++counts[from] <= most;
    }

private:
    const Seconds period;
    const int most;
    Seconds present = 0;
    std::map<std::string, int> counts;
};
