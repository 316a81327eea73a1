#pragma once

#include "data/party_war_fight.hpp"
#include "support/duel.hpp"

// How two formations of equals have met. Weak ones fall with the first blow.
inline Json sampleWarReport(int players, bool weak = false) {
    constexpr const char* names[][2] = {{"清霜仙子", "独孤一剑"},
                                        {"云中鹤", "白露未晞"},
                                        {"小桃夭", "沧海月"},
                                        {"听雨", "南山客"},
                                        {"逍遥客", "凌波"}};
    WarSides sides;
    for (int place = 0; place < players; ++place)
        for (const size_t side : {0, 1}) {
            PlayerData player = Duel::player(side == 0 ? GameConst::PLAYER_FEMALE : GameConst::PLAYER_MALE);
            player.name = names[place][side];
            sides[side].push_back(getWarDefender(player, 0, gameTables(), Device::noon));
            if (weak)
                for (Fighter& fighter : sides[side].back().fighters) fighter.maxHp = 1;
        }
    sides[0][0].player.appendage = "78";
    return writeWarReport({.tong1 = 10002, .tong2 = 10001, .name1 = "青云门", .name2 = "太虚剑宗"}, sides,
                          gameTables(), Random(7));
}
