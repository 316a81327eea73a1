#include "server/rankings.hpp"

#include <algorithm>

#include "net/cmd/rankings.hpp"
#include "server/commands.hpp"

static Json getRanking(Player& self, World& world, int type) {
    refuseIf(type != byLevel && type != byCharm, ErrorCode::RANK_NO);
    const std::vector<Person>& best = bestPlayers(world, RankingOrder(type));
    const auto place = std::find_if(best.begin(), best.end(), [&](const Person& person) {
        return person.playerId == self.data.playerId;
    });
    return {{"type", type},
            {type == byLevel ? "rankLevelJMsg" : "rankGlamourJMsg", writeValue(best)},
            {"edition", rankingEdition(world)},
            {"self", place == best.end() ? 0 : place - best.begin() + 1}};
}

void rankingCommands(Commands& commands) { commands.on(Cmd::RANK, {"type"}, getRanking); }
