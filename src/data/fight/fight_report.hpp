#pragma once

#include "config/tables.hpp"
#include "core/json.hpp"
#include "data/fight/battle_data.hpp"

// Fights that the server has worked out travel as a report, the `fi` of a reply.

// Fights the fight to its end and writes it down for the own side's player.
Json writeFightReport(Fight& fight);

// A report, played back. What it names that doesn't exist is left out, and without a result the fight counts
// as lost: it always ends.
class FightReport final : public Fight {
public:
    FightReport(const Json& report, const Tables& tables);

    std::optional<FightAttack> getNextRoundData() override;
    int winner() const override;

private:
    struct Turn {
        FightAttack attack;
        std::vector<Fighter> after;
    };
    std::vector<Turn> turns;
    size_t next = 0;
    int result = ENEMY_SIDE;
};
