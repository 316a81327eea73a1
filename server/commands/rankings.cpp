// The best players of the world.

#include <algorithm>

#include "data/person.hpp"
#include "data/player_rules.hpp"
#include "server/commands.hpp"
#include "server/persons.hpp"

namespace {

enum Order { byLevel = 1, byCharm };

// Drawn up once for each edition, so that nobody makes the server sort its players again and again.
struct Ranking {
    std::int64_t edition = 0;
    std::vector<Person> best;
};
using Rankings = std::map<Order, Ranking>;

std::vector<Person> drawUp(World& world, Order order) {
    constexpr int most = 30;
    std::vector<int> ids;
    world.store.database.each(
        "SELECT id FROM player"
        " ORDER BY CASE ? WHEN 1 THEN level ELSE json_extract(data, '$.glamour') END DESC, id LIMIT ?",
        [&](const Database::Row& row) { ids.push_back(int(row.number(0))); }, int(order), most);
    std::vector<Person> best;
    for (const int id : ids) best.push_back(personFrom(world.look(id)->data));
    return best;
}

Json getRanking(Player& self, World& world, int type, Rankings& rankings) {
    refuseIf(type != byLevel && type != byCharm, ErrorCode::RANK_NO);
    Ranking& ranking = rankings[Order(type)];
    if (const std::int64_t edition = rankingEdition(world); ranking.edition != edition)
        ranking = {edition, drawUp(world, Order(type))};
    const auto place = std::find_if(ranking.best.begin(), ranking.best.end(), [&](const Person& person) {
        return person.playerId == self.data.playerId;
    });
    const bool isListed = place != ranking.best.end();
    return {{"type", type},
            {type == byLevel ? "rankLevelJMsg" : "rankGlamourJMsg", writeValue(ranking.best)},
            {"edition", ranking.edition},
            {"self", isListed ? place - ranking.best.begin() + 1 : 0}};
}

}  // namespace

void rankingCommands(Commands& commands) {
    commands.on(Cmd::RANK, {"type"},
                [rankings = std::make_shared<Rankings>()](Player& self, World& world, int type) {
                    return getRanking(self, world, type, *rankings);
                });
}
