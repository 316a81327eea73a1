#include "server/rankings.hpp"

#include "data/player_rules.hpp"

static std::vector<Person> drawUp(World& world, RankingOrder order) {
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

const std::vector<Person>& bestPlayers(World& world, RankingOrder order) {
    Ranking& ranking = world.rankings[order];
    if (const std::int64_t edition = rankingEdition(world); ranking.edition != edition)
        ranking = {edition, drawUp(world, order)};
    return ranking.best;
}
