// The player's home, and what visitors do in it.

#include <set>

#include "server/commands.hpp"
#include "server/messages.hpp"
#include "server/peers.hpp"
#include "server/persons.hpp"

namespace {

constexpr int boxesADay = 10;
constexpr int likesADay = 10;
constexpr int charmForLike = 5;     // for the one who likes
constexpr int charmsADay = 50;      // picked up at friends' homes
constexpr int mostCharmADay = 100;  // from being liked
constexpr Seconds giftLasts = 3600;

// The home before or after another one: among the friends when that is a friend's, else among those whom the
// player may meet.
const Player& neighbour(World& world, Player& self, const Player& from, bool next) {
    std::set<int> homes{from.data.id};
    if (self.isFriendOf(from))
        for (const auto& [id, bond] : self.friends.all()) homes.insert(int(id));
    else
        for (const Peers::Peer& peer : peersOf(world, self)) homes.insert(peer.id);
    const auto here = homes.find(from.data.id);
    if (next)
        return otherPlayer(world, "", std::next(here) == homes.end() ? *homes.begin() : *std::next(here));
    return otherPlayer(world, "", here == homes.begin() ? *homes.rbegin() : *std::prev(here));
}

Json visit(Player& self, World& world, const std::string& otherId, int site) {
    const Player* home = &otherPlayer(world, otherId);
    if (site) home = &neighbour(world, self, *home, site == 2);
    return {{"psj", recordOf(world, self, *home)}};
}

// An invitation is answered by doing what it asks for.
void answered(Player& self, std::int64_t invitation) { self.invites.remove(invitation); }

Json like(Player& self, World& world, const std::string& otherId, std::int64_t invitation) {
    Player& other = world.player(otherId);
    refuseIf(&other == &self, ErrorCode::LIKE_SELF);
    refuseIf(!self.isFriendOf(other), ErrorCode::LIKE_NOT_FRIEND);
    self.onceToday("like " + otherId, ErrorCode::LIKE_HAS_TODAY);
    if (self.data.cgs < likesADay * charmForLike) {
        self.data.cgs += charmForLike;
        self.data.glamour += charmForLike;
    }
    if (other.data.cgr < mostCharmADay) {
        other.data.cgr++;
        other.data.glamour++;
    }
    post(world, other.likes, messageOf(world, self, &other, ""));
    post(world, other.news, messageOf(world, self, &other, "为你的洞府#cFFE08A点了赞"));
    self.happened("like");
    answered(self, invitation);
    // Now and then a charm drops, to be picked up.
    if (world.random.between(1, 2) == 1) return {{"pick", 0}};
    self.onceToday("charm " + otherId, ErrorCode::HAS_PICK);
    return {{"pick", 5}};
}

// A resident thanks a player who has praised his home of late.
void likeBack(Player& resident, World& world) {
    constexpr Seconds remembers = 3 * 86400;
    std::vector<std::string> admirers;
    for (const auto& [id, praise] : resident.likes.all()) {
        const Player* admirer = world.look(praise.fd);
        if (admirer && !admirer->isResident() && praise.time() > world.now() - remembers)
            admirers.push_back(praise.fd);
    }
    refuseIf(admirers.empty(), ErrorCode::NO_PLAYER);
    like(resident, world, admirers[world.random.between(0, int(admirers.size()) - 1)], 0);
}

Json getLikes(Player& self, World& world, std::int64_t time) {
    const Json newer = newerMessages(world, self.likes, time);
    Json likes = Json::array();
    for (const Json& like : newer["msgs"])
        likes.push_back(
            {{"playerId", like["fd"]}, {"level", like["fl"]}, {"img", like["fi"]}, {"sex", like["fs"]}});
    return {{"time", newer["time"]}, {"likes", std::move(likes)}};
}

void pickCharm(Player& self, World&, const std::string& otherId) {
    refuseIf(self.countToday("charm " + otherId) != 1, ErrorCode::HAS_PICK);
    self.limitToday("charm " + otherId, 2, ErrorCode::HAS_PICK);
    self.limitToday("charms", charmsADay, ErrorCode::TODAY_GLAMOUR_FULL);
    self.give(3, 1);
}

Json openBox(Player& self, World& world, const std::string& otherId, std::int64_t invitation) {
    Player& other = world.player(otherId);
    refuseIf(!self.isFriendOf(other), ErrorCode::OPEN_BOX_NOT_FRIEND);
    refuseIf(other.data.box <= 0, ErrorCode::OTHER_BOX_NULL);
    self.onceToday("box " + otherId, ErrorCode::OTHER_BOX_NULL);
    self.limitToday("boxes", boxesADay, ErrorCode::OTHER_MAX_BOX);
    other.data.box--;
    const ItemCount found = self.open("home");
    post(world, other.news, messageOf(world, self, &other, "打开了你的#cFFE08A宝箱"));
    self.happened("openBox");
    answered(self, invitation);
    return {{"items", {{{"itemId", found.id}, {"amount", found.count}}}}};
}

void destroyBox(Player& self, World&) {
    refuseIf(self.data.box <= 0, ErrorCode::OTHER_DESTROY_BOX_NULL);
    self.data.box = 0;
}

// What a visitor has left lies there for an hour.
void takeGift(Player& self, World& world) {
    refuseIf(self.data.itm == 0 || world.now() - self.data.iti >= giftLasts, ErrorCode::OTHER_ITEM_NULL);
    self.give(self.data.itm, self.data.amt);
    self.data.itm = self.data.amt = 0;
}

}  // namespace

void homeCommands(Commands& commands) {
    commands.on(Cmd::PLAYER_OTHER, {"otherId", "site"}, visit);
    commands.on(Cmd::LIKE, {"otherId", "id"}, like);
    commands.deeds.on("like", likeBack);
    commands.on(Cmd::GET_LIKE, {"time"}, getLikes);
    commands.on(Cmd::PICK_GLAMOUR, {"otherId"}, pickCharm);
    commands.on(Cmd::OPEN_BOX, {"otherId", "id"}, openBox);
    commands.on(Cmd::DESTROY_BOX, destroyBox);
    commands.on(Cmd::OPEN_ITEM, takeGift);
}
