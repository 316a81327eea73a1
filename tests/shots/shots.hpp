#pragma once

#include <functional>
#include <vector>

#include "server/world.hpp"
#include "shell/session.hpp"

class HomeScene;

// Something that is put up by code, to be looked at: each feature lists its own in a file beside this one.
struct Shot {
    std::string name;
    std::function<void(Session& session, Scene& scene)> show;
    double seconds = 0.5;  // until the picture is taken
};

// The home of a player whom `grow` has changed, on a server that answers as long as it is there. The award of
// the day doesn't lie over it.
using Grow = std::function<void(Player&, World&)>;
std::shared_ptr<HomeScene> showHome(Session& session, const Grow& grow = {},
                                    int sex = GameConst::PLAYER_FEMALE);
// Widgets of the running scene, one after the other; of several with that name the one in front.
void tap(const std::vector<std::string>& widgets);
void wait(double seconds);

std::vector<Shot> engineShots();
std::vector<Shot> shellShots();
std::vector<Shot> homeShots();
std::vector<Shot> dialogShots();
std::vector<Shot> chatShots();
std::vector<Shot> cellShots();
std::vector<Shot> rewardShots();
std::vector<Shot> loginShots();
std::vector<Shot> climbShots();
std::vector<Shot> fightShots();
std::vector<Shot> gearShots();
std::vector<Shot> marketShots();
std::vector<Shot> petShots();
std::vector<Shot> furnaceShots();
std::vector<Shot> roleShots();
std::vector<Shot> visitShots();
std::vector<Shot> mineShots();
std::vector<Shot> guideShots();
std::vector<Shot> partyShots();
std::vector<Shot> partyWarShots();
std::vector<Shot> warWeekShots();
std::vector<Shot> friendShots();
std::vector<Shot> festivalShots();
