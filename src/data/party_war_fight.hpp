#pragma once

#include <array>
#include <functional>

#include "config/tables.hpp"
#include "core/random.hpp"
#include "core/time_utils.hpp"
#include "data/party_war_report.hpp"

struct PlayerData;

// Somebody in a formation of the guild war, as strong as he was when the round was fought.
struct WarDefender {
    WarPlayer player;
    int team = 0;                   // the formation, 1 to 3
    std::vector<Fighter> fighters;  // himself and his pets

    static void fields(auto&& field) {
        field("player", &WarDefender::player);
        field("team", &WarDefender::team);
        field("fighters", &WarDefender::fighters);
    }
};
using WarSides = std::array<std::vector<WarDefender>, 2>;

// The player with his pets, by the common rules. Who is lent strength has some percent more.
WarDefender getWarDefender(const PlayerData& player, double percent, const Tables& tables, Seconds now);

struct WarResult {
    int winner = 0;                        // a FightSide
    std::array<std::vector<int>, 2> wins;  // how many each defender has beaten
};
// Two formations meet: one duel after the other, and who wins one stays, with what he has left. The same
// chance leads to the same end. `watch` may look at each duel, turn by turn.
WarResult fightFormation(const WarSides& sides, const Tables& tables, Random random,
                         const std::function<void(Fight& duel)>& watch = {});
// The same, written down.
Json writeWarReport(const WarMatch& match, const WarSides& sides, const Tables& tables, Random random);
