#include "data/furnace_rules.hpp"

#include <algorithm>

int countServants(const PlayerData& player) {
    return int(std::count_if(player.hps.begin(), player.hps.end(),
                             [](const Seat& seat) { return !seat.playerId.empty(); }));
}

const Seat* getFreeSeat(const PlayerData& player) {
    const auto found = std::find_if(player.hps.begin(), player.hps.end(),
                                    [](const Seat& seat) { return seat.playerId.empty() && seat.use == 0; });
    return found == player.hps.end() ? nullptr : &*found;
}

Seconds getRemainPower(const PlayerData& player, Seconds now) {
    return player.power - (now - player.st) * (ownFire + countServants(player)) - player.ap;
}

void foldFire(PlayerData& player, Seconds now) {
    player.power = int(getRemainPower(player, now));
    player.st = now;
    player.ap = 0;
}

void clearFurnace(PlayerData& player) {
    player.aid = player.aa = player.sn = player.power = player.ap = 0;
    for (Seat& seat : player.hps) seat = {.site = seat.site};
}
