#pragma once

#include "data/party_war_fight.hpp"
#include "data/party_war_records.hpp"

// A week's guild war as the world keeps it.
struct War {
    int round = 0;                 // fought so far, of six
    int seed = 0;                  // all that chance decides in its fights follows from it
    std::vector<int> enrolled;     // guilds by their numbers
    std::vector<WarGuild> guilds;  // the bracket
    std::vector<WarMatch> matches;

    static void fields(auto&& field) {
        field("round", &War::round);
        field("seed", &War::seed);
        field("enrolled", &War::enrolled);
        field("guilds", &War::guilds);
        field("matches", &War::matches);
    }
};

// A guild's formations when one of its rounds was fought.
struct WarLineup {
    int war = 0;
    std::vector<WarDefender> defenders;

    static void fields(auto&& field) {
        field("war", &WarLineup::war);
        field("defenders", &WarLineup::defenders);
    }
};
