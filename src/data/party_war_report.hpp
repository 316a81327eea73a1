#pragma once

#include <array>
#include <memory>
#include <vector>

#include "config/tables.hpp"
#include "core/json.hpp"
#include "data/fight/battle_data.hpp"
#include "data/party_war_records.hpp"

// How two formations of the guild war have met, written down by the server for everybody to watch: one duel
// after the other. Who wins one stays, with what he has left, and the next of the other guild comes.

// Somebody in a formation.
struct WarPlayer : BattlePlayer {
    std::string appendage;  // who lends him strength
    int appendageImg = 0;

    static void fields(auto&& field) {
        BattlePlayer::fields(field);
        field("appendage", &WarPlayer::appendage);
        field("appendageImg", &WarPlayer::appendageImg);
    }
};
// Of both guilds, in the order in which they fight.
using WarTeams = std::array<std::vector<WarPlayer>, 2>;

// `duels` has what writeFightReport() tells of each.
Json writeWarReport(const WarMatch& match, const WarTeams& teams, std::vector<Json> duels);

struct WarDuel {
    WarTeams left;  // who isn't beaten yet; the first ones fight
    std::unique_ptr<Fight> fight;
};

// Reads one back. Nothing in it is trusted: who or what doesn't exist is passed over.
class WarReport {
public:
    WarReport(const Json& report, const Tables& tables);

    // The next duel, with its fighters as the last one has left them; none at the end.
    WarDuel* nextDuel();

    std::array<std::string, 2> guilds;
    std::array<int, 2> counts{};  // of players, with those who are beaten

private:
    std::vector<WarDuel> duels;
    size_t next = 0;
};
