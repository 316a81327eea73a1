#pragma once

#include <string>
#include <vector>

#include "data/player_rules.hpp"
#include "shell/session.hpp"

// What a realm or a meridian adds to the player, in words: "攻击" "+200".
struct Gain {
    std::string title;
    std::string value;
};
std::vector<Gain> describeGains(const Session& session, const PlayerValues& values);

// Of a row of their tables, or of a share of it.
std::vector<Gain> gainsOf(const Session& session, const auto& row, double share = 1) {
    return describeGains(session, {.hp = row.hp * share,
                                   .attack = row.attack * share,
                                   .speed = row.speed * share,
                                   .fury = row.fury * share,
                                   .crit = row.crit / 100.0 * share});
}

// Fills the lines "gain1" and "gain2", which hold a title and a value each.
void showGains(Node& within, const std::vector<Gain>& gains);
