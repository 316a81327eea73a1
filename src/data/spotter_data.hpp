#pragma once

#include <string>
#include <vector>

class Random;

// What the game of differences remembers when its panel has closed.
struct SpotterData {
    static constexpr int differences = 5;

    int count = differences;           // still to be found in the running round
    std::vector<std::string> mapList;  // the pictures that have not been shown

    // One by chance; none comes again before all were shown.
    std::string getMapName(Random& random);
};
