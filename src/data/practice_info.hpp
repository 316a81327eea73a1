#pragma once

#include <algorithm>
#include <numeric>
#include <string>
#include <vector>

#include "core/time_utils.hpp"

// Somebody who took a share of a player's practice.
struct Absorber {
    std::string playerId;
    std::string name;
    int sex = 0;
    int level = 0;
    int img = 0;
    double exp = 0;
    Seconds time = 0;
    int isCurse = 0;  // 1: the player has cursed him for it

    static void fields(auto&& field) {
        field("playerId", &Absorber::playerId);
        field("name", &Absorber::name);
        field("sex", &Absorber::sex);
        field("level", &Absorber::level);
        field("img", &Absorber::img);
        field("exp", &Absorber::exp);
        field("time", &Absorber::time);
        field("isCurse", &Absorber::isCurse);
    }
};

// The experience of a practice until now, and who has a part in it.
struct PracticeInfo {
    double exeAllExer = 0;
    double exeBaseExer = 0;
    double doubleExe = 0;  // more for practising as a pair
    double occExp = 0;     // taken by who has sealed the player
    std::vector<Absorber> exerPlayers;

    double absorbed() const {
        return std::accumulate(exerPlayers.begin(), exerPlayers.end(), 0.,
                               [](double sum, const Absorber& absorber) { return sum + absorber.exp; });
    }
    double lost() const { return absorbed() + occExp; }
    double own() const { return std::max(0., exeAllExer - lost()); }

    static void fields(auto&& field) {
        field("exeAllExer", &PracticeInfo::exeAllExer);
        field("exeBaseExer", &PracticeInfo::exeBaseExer);
        field("doubleExe", &PracticeInfo::doubleExe);
        field("occExp", &PracticeInfo::occExp);
        field("exerPlayers", &PracticeInfo::exerPlayers);
    }
};
