// Fights with other players: at their homes, and over what is theirs.

#include <algorithm>

#include "config/config_idle.hpp"
#include "data/mine_rules.hpp"
#include "data/player_rules.hpp"
#include "data/seal_rules.hpp"
#include "server/commands.hpp"
#include "server/fights.hpp"
#include "server/messages.hpp"
#include "server/persons.hpp"

namespace {

constexpr int won = 1;
constexpr int pillRobberiesADay = 5;
constexpr int mineRobberiesADay = 10;
constexpr int sealsADay = 10;
constexpr int rescuesADay = 10;
constexpr int sealLevel = 10;
constexpr int mostLevelsBelow = 15;

Player& opponent(World& world, const Player& self, const std::string& otherId) {
    Player& other = world.player(otherId);
    refuseIf(&other == &self, ErrorCode::NO_PLAYER);
    return other;
}

// The reply to a fight that was worked out here.
Json played(FoughtOut fight) { return {{"fi", std::move(fight.report)}}; }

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

Json robMine(Player& self, World& world, const std::string& otherId, int num) {
    Player& other = opponent(world, self, otherId);
    const auto slot = other.data.coals.find(num);
    refuseIf(slot == other.data.coals.end(), ErrorCode::COAL_NUM_ERROR);
    const CoalRow* mineral = world.tables.coal.getVarById(slot->second.cid);
    refuseIf(!mineral, ErrorCode::COAL_NUM_ERROR);
    refuseIf(getMineralFinishedPercent(slot->second, world.tables.coal, world.now()) < 50,
             ErrorCode::COAL_FAMOUNT_MIDDLE_ERROR);
    refuseIf(slot->second.fg >= mineral->fnum, ErrorCode::COAL_FAMOUNT_FULL_ERROR);
    refuseIf(self.data.fcc >= mineRobberiesADay, ErrorCode::COAL_FIGHT_FULL_ERROR);
    const std::string robbed = "rob " + std::to_string(num) + otherId;
    refuseIf(self.countToday(robbed) > 0, ErrorCode::COAL_HAS_FIGHT_ERROR);
    self.data.fcc++;
    FoughtOut fight = fightPlayer(world, self, other);
    Json reply = {{"itemId", mineral->item_id}, {"amount", fight.isWon ? mineral->famout : 0}};
    if (fight.isWon) {
        self.onceToday(robbed, ErrorCode::COAL_HAS_FIGHT_ERROR);
        slot->second.fg++;
        self.give(mineral->item_id, mineral->famout);
        post(world, other.news, messageOf(world, self, &other, "掠夺了你的矿石"));
    }
    reply.update(played(std::move(fight)));
    return reply;
}

bool isSealed(const Player& player, const World& world) {
    return player.data.occupyTime > 0 && world.now() < player.data.releaseTime;
}

// Takes a player off the altar of the one who has sealed him.
void setFree(World& world, Player& sealed) {
    std::erase_if(world.player(sealed.data.occupyPlayerId).data.occupyPlayers,
                  [&](const auto& seat) { return seat.second.playerId == sealed.data.playerId; });
    PlayerData& data = sealed.data;
    data.occupyTime = data.releaseTime = 0;
    data.occupyPlayerId = data.occupyPlayerName = "";
    data.occupyPlayerSex = data.occupyLevel = data.occupyImg = 0;
}

void seal(World& world, Player& self, Player& other, int site) {
    const Seconds now = world.now(), end = now + GameConst::SEAL_TIME;
    self.data.occupyPlayers[site] = {.site = site,
                                     .playerId = other.data.playerId,
                                     .name = other.data.name,
                                     .sex = other.data.sex,
                                     .level = other.data.level,
                                     .img = pictureOf(other.data),
                                     .occupyTime = now,
                                     .releaseTime = end};
    PlayerData& data = other.data;
    data.occupyTime = now;
    data.releaseTime = end;
    data.occupyPlayerId = self.data.playerId;
    data.occupyPlayerName = self.data.name;
    data.occupyPlayerSex = self.data.sex;
    data.occupyLevel = self.data.level;
    data.occupyImg = pictureOf(self.data);
}

// Who wants somebody that another one has sealed has to beat that one.
Json fightForSeal(Player& self, World& world, const std::string& otherId, int site) {
    Player& other = world.player(otherId);
    const PlayerData& data = self.data;
    refuseIf(&other == &self, ErrorCode::OCCUPY_NO_SELFE);
    refuseIf(isSealed(self, world), ErrorCode::OCCUPY_IS);
    refuseIf(data.level < sealLevel, ErrorCode::OCCUPY_FIGHT_LEVEL);
    refuseIf(other.data.level < sealLevel, ErrorCode::OCCUPY_FIGHT_OTHER_LEVEL);
    refuseIf(data.level - other.data.level > mostLevelsBelow, ErrorCode::OCCUPY_FIGHT_LEVEL_PASS);
    refuseIf(!isSeatOpen(data, site), ErrorCode::OCCUPY_SITE);
    refuseIf(data.occupyPlayers.contains(site), ErrorCode::OCCUPY_HAS_SITE);
    refuseIf(std::any_of(data.occupyPlayers.begin(), data.occupyPlayers.end(),
                         [&](const auto& seat) { return seat.second.playerId == otherId; }),
             ErrorCode::OCCUPY_HAS);
    self.limitToday("seals", sealsADay, ErrorCode::OCCUPY_COUNT);
    self.payEnergy(rulesOf(BattleType::seal).energy);
    const bool taken = isSealed(other, world);
    FoughtOut fight = fightPlayer(world, self, taken ? otherPlayer(world, other.data.occupyPlayerId) : other);
    if (fight.isWon) {
        if (taken) setFree(world, other);
        seal(world, self, other, site);
        post(world, other.news, messageOf(world, self, &other, "把你封印了"));
    }
    return played(std::move(fight));
}

// Breaks the own seal or that of somebody else.
Json breakSeal(Player& self, World& world, const std::string& sealedId) {
    Player& sealed = world.player(sealedId);
    refuseIf(!isSealed(sealed, world), ErrorCode::OCCUPY_NO_PLAER);
    const Player& holder = otherPlayer(world, sealed.data.occupyPlayerId);
    refuseIf(&holder == &self, ErrorCode::OCCUPY_HAS);
    self.limitToday("rescues", rescuesADay, ErrorCode::OCCUPY_HELP_COUNT);
    FoughtOut fight = fightPlayer(world, self, holder);
    if (fight.isWon) {
        setFree(world, sealed);
        if (&sealed != &self)
            post(world, sealed.news, messageOf(world, self, &sealed, "击败封印者，把你救了出来"));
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
    commands.on(Cmd::COAL_FIGHT, {"otherId", "num"}, robMine);
    commands.on(Cmd::OCCUPY_FIGHT, {"aimId", "occupySite"}, fightForSeal);
    commands.on(Cmd::OCCUPY_HELP, {"aimId"}, breakSeal);
    commands.on(Cmd::OCCUPY_RESIST,
                [](Player& self, World& world) { return breakSeal(self, world, self.data.playerId); });
}
