#pragma once

// From which level on the buildings of the estate and some tabs are open.
namespace ButtonConfig {

enum Feature {
    MIJING = 1,  // the estate
    KUANGDONG,   // mining
    LUEDUO,      // robbing mines
    JITAN,       // the seal altar
    MENPAI,      // the guild
    JISHI,       // the market
    CHUANCHENG,  // handing on a pet's stars
    JIEHUN,      // marriage
};

constexpr int openLevel(Feature feature) {
    constexpr int levels[] = {10, 10, 10, 10, 20, 30, 30, 30};
    return levels[feature - 1];
}

}  // namespace ButtonConfig
