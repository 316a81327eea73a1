#pragma once

#include <nlohmann/json.hpp>

#include "data/fight/fight_report.hpp"
#include "data/party_war_report.hpp"
#include "support/duel.hpp"

// How two formations have met by the common rules, everybody as strong as the next. `weak` ones are beaten
// soon.
inline Json sampleWarReport(int players, bool weak = false) {
    constexpr const char* names[][2] = {{"清霜仙子", "独孤一剑"},
                                        {"云中鹤", "白露未晞"},
                                        {"小桃夭", "沧海月"},
                                        {"听雨", "南山客"},
                                        {"逍遥客", "凌波"}};
    WarTeams teams;
    std::array<std::vector<std::vector<Fighter>>, 2> fighters;
    for (int place = 0; place < players; ++place) {
        PlayerData own = Duel::player(GameConst::PLAYER_FEMALE), other = Duel::player(GameConst::PLAYER_MALE);
        std::tie(own.name, other.name) = std::tie(names[place][0], names[place][1]);
        const BattleData pair = playerBattle(own, other, Casts::byItself, gameTables(), Device::noon);
        for (const size_t side : {0, 1}) {
            teams[side].push_back({pair.players[side]});
            fighters[side].emplace_back();
        }
        for (Fighter fighter : pair.fighters) {
            fighter.id += place * int(pair.fighters.size());
            if (weak) fighter.hp = fighter.maxHp = 1;
            fighters[size_t(fighter.side - 1)].back().push_back(std::move(fighter));
        }
    }
    teams[0][0].appendage = "78";

    Random random(7);
    std::vector<Json> duels;
    std::array<size_t, 2> next{};
    while (next[0] < fighters[0].size() && next[1] < fighters[1].size()) {
        BattleData duel;
        for (const size_t side : {0, 1}) {
            const std::vector<Fighter>& his = fighters[side][next[side]];
            duel.players[side] = teams[side][next[side]];
            duel.fighters.insert(duel.fighters.end(), his.begin(), his.end());
        }
        FightRules fight(std::move(duel), gameTables(), drawFrom(random));
        duels.push_back(writeFightReport(fight));
        const size_t winner = fight.winner() == OWN_SIDE ? 0 : 1;
        for (Fighter& fighter : fighters[winner][next[winner]]) {
            fighter = *fight.data.getPlayerById(fighter.id);
            fighter.buff.clear();
        }
        ++next[1 - winner];
    }
    return writeWarReport({.tong1 = 10002, .tong2 = 10001, .name1 = "青云门", .name2 = "太虚剑宗"}, teams,
                          std::move(duels));
}
