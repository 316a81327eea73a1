// Players who challenge each other, for nothing but the fight.

#include "net/cmd/duels.hpp"
#include "server/commands.hpp"
#include "server/fights.hpp"

void duelCommands(Commands& commands) {
    commands.on(Cmd::FIGHT_INTER, {"otherId"}, [](Player& self, World& world, const std::string& otherId) {
        return startFight(world, self, BattleType::challenge, otherId);
    });
    commands.on(Cmd::FIGHT_INTER_CHECK, {"otherPlayerId"},
                [](Player& self, World&, const std::string& otherId) {
                    endFight(self, BattleType::challenge, otherId);
                });
}
