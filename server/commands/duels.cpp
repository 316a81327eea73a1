// Fights with other players: at their homes, and over what is theirs.

#include <algorithm>

#include "data/player_rules.hpp"
#include "server/commands.hpp"
#include "server/fights.hpp"
#include "server/messages.hpp"
#include "server/persons.hpp"

namespace {

constexpr int won = 1;
constexpr int pillRobberiesADay = 5;

Json challenge(Player& self, World& world, const std::string& otherId) {
    return startFight(world, self, BattleType::challenge, otherId);
}

void endChallenge(Player& self, World&, const std::string& otherId) {
    endFight(self, BattleType::challenge, otherId);
}

// A free seat at the furnace; 0 takes the first.
Seat& freeSeat(Player& self, int site) {
    const auto found = std::find_if(self.data.hps.begin(), self.data.hps.end(), [=](const Seat& seat) {
        return seat.playerId.empty() && seat.use == 0 && (site == 0 || seat.site == site);
    });
    refuseIf(found == self.data.hps.end(), ErrorCode::ALCHEMY_SLAVE_FULL);
    return *found;
}

Json catchServant(Player& self, World& world, const std::string& otherId, int site) {
    refuseIf(self.data.aid == 0, ErrorCode::ALCHEMY_NOT_START);
    freeSeat(self, site);
    const auto& seats = self.data.hps;
    refuseIf(
        std::any_of(seats.begin(), seats.end(), [&](const Seat& seat) { return seat.playerId == otherId; }),
        ErrorCode::ALCHEMY_SLAVE_HAS);
    refuseIf(self.countToday("servant " + otherId) > 0, ErrorCode::ALCHEMY_SLAVE_TODAY);
    return startFight(world, self, BattleType::arrest, otherId);
}

void seatServant(Player& self, World& world, const std::string& otherId, int site, int result) {
    endFight(self, BattleType::arrest, otherId);
    if (result != won) return;
    PlayerData& data = self.data;
    refuseIf(data.aid == 0, ErrorCode::ALCHEMY_NOT_START);
    Seat& seat = freeSeat(self, site);
    self.onceToday("servant " + otherId, ErrorCode::ALCHEMY_SLAVE_TODAY);
    // What has burnt until now burnt without him.
    data.power = int(getRemainPower(data, world.now()));
    data.st = world.now();
    const Player& other = otherPlayer(world, otherId);
    seat.playerId = otherId;
    seat.name = other.data.name;
    seat.sex = other.data.sex;
    self.happened("arrest");
}

// Takes a pill from a furnace that is done. Half of them stay with their owner.
Json robPill(Player& self, World& world, const std::string& otherId) {
    Player& other = opponent(world, self, otherId);
    refuseIf(other.data.aid == 0, ErrorCode::ALCHEMY_FIGHT_NOT_START);
    refuseIf(getRemainPower(other.data, world.now()) > 0, ErrorCode::ALCHEMY_FIGHT_NO_END);
    refuseIf(other.data.sn >= other.data.aa / 2, ErrorCode::ALCHEMY_FIGHT_NO_STOLE);
    refuseIf(self.data.fn >= pillRobberiesADay, ErrorCode::ALCHEMY_FIGHT_MAX_NUM);
    self.onceToday("pill " + otherId, ErrorCode::ALCHEMY_FIGHT_HAS_STOLE);
    self.data.fn++;
    FoughtOut fight = fightPlayer(world, self, other);
    if (fight.isWon) {
        other.data.sn++;
        self.give(other.data.aid, 1);
        post(world, other.news, messageOf(world, self, &other, "抢走了你丹炉里的一颗丹药"));
    }
    return played(std::move(fight));
}

}  // namespace

void duelCommands(Commands& commands) {
    commands.on(Cmd::FIGHT_INTER, {"otherId"}, challenge);
    commands.on(Cmd::FIGHT_INTER_CHECK, {"otherPlayerId"}, endChallenge);
    commands.on(Cmd::FIGHT_SLAVE, {"otherId", "site"}, catchServant);
    commands.on(Cmd::FIGHT_SLAVE_CHECK, {"otherPlayerId", "site", "result"}, seatServant);
    commands.on(Cmd::FIGHT_ALCHEMY, {"otherId"}, robPill);
}
