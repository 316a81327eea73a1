#pragma once

#include <functional>
#include <vector>

#include "shell/session.hpp"

// Something that is put up by code, to be looked at: each feature lists its own in a file beside this one.
struct Shot {
    std::string name;
    std::function<void(Session& session, Scene& scene)> show;
    double seconds = 0.5;  // until the picture is taken
};

// Taps the widget of that name on the running scene, the one in front if there are several.
void tap(std::string_view widget);

std::vector<Shot> engineShots();
std::vector<Shot> shellShots();
std::vector<Shot> homeShots();
std::vector<Shot> dialogShots();
std::vector<Shot> cellShots();
std::vector<Shot> rewardShots();
std::vector<Shot> loginShots();
std::vector<Shot> climbShots();
std::vector<Shot> fightShots();
std::vector<Shot> gearShots();
std::vector<Shot> roleShots();
