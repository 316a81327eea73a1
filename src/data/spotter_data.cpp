#include "data/spotter_data.hpp"

#include "core/random.hpp"

std::string SpotterData::getMapName(Random& random) {
    constexpr int maps = 10;
    if (mapList.empty())
        for (int i = 1; i <= maps; ++i) mapList.push_back("FindDiff_" + std::to_string(i));
    const auto drawn = mapList.begin() + random.between(0, int(mapList.size()) - 1);
    std::string name = std::move(*drawn);
    mapList.erase(drawn);
    return name;
}
