#include "data/party_war_fight.hpp"

#include <nlohmann/json.hpp>

#include "data/fight/fight_report.hpp"
#include "data/fight/fight_rules.hpp"
#include "data/fight/fighters.hpp"

WarDefender getWarDefender(const PlayerData& player, double percent, const Tables& tables, Seconds now) {
    BattleData battle = playerBattle(player, player, Casts::byItself, tables, now);
    std::erase_if(battle.fighters, [](const Fighter& fighter) { return fighter.side != OWN_SIDE; });
    for (Fighter& fighter : battle.fighters)
        if (fighter.type == PLAYER_FIGHTER)
            for (double Fighter::*value : {&Fighter::maxHp, &Fighter::attack, &Fighter::speed})
                fighter.*value *= 1 + percent / 100;
    return {.player = {battle.player(OWN_SIDE)}, .fighters = std::move(battle.fighters)};
}

// Everybody is fresh when a formation comes onto the field.
static std::vector<WarDefender> takeField(std::vector<WarDefender> defenders, int side, int& lastId,
                                          const Tables& tables) {
    for (WarDefender& defender : defenders)
        for (Fighter& fighter : defender.fighters) {
            fighter.id = ++lastId;
            fighter.side = side;
            fighter.hp = fighter.maxHp;
            takeLook(fighter, defender.player, tables);
        }
    return defenders;
}

WarResult fightFormation(const WarSides& sides, const Tables& tables, Random random,
                         const std::function<void(Fight& duel)>& watch) {
    int lastId = 0;
    WarSides field{takeField(sides[0], OWN_SIDE, lastId, tables),
                   takeField(sides[1], ENEMY_SIDE, lastId, tables)};
    WarResult result{.wins = {std::vector<int>(sides[0].size()), std::vector<int>(sides[1].size())}};
    std::array<size_t, 2> next{};
    while (next[0] < field[0].size() && next[1] < field[1].size()) {
        BattleData duel;
        for (const size_t side : {0, 1}) {
            const WarDefender& defender = field[side][next[side]];
            duel.players[side] = defender.player;
            duel.fighters.insert(duel.fighters.end(), defender.fighters.begin(), defender.fighters.end());
        }
        FightRules fight(std::move(duel), tables, drawFrom(random));
        if (watch) watch(fight);
        fight.doSkip();

        const size_t winner = fight.winner() == OWN_SIDE ? 0 : 1;
        for (Fighter& fighter : field[winner][next[winner]].fighters) {
            fighter = *fight.data.getPlayerById(fighter.id);
            fighter.buff.clear();
        }
        ++result.wins[winner][next[winner]];
        ++next[1 - winner];
    }
    const bool ownStand = next[0] < field[0].size(), othersStand = next[1] < field[1].size();
    // Where nobody stands on either side, chance decides.
    result.winner = ownStand ? OWN_SIDE : othersStand ? ENEMY_SIDE : random.between(OWN_SIDE, ENEMY_SIDE);
    return result;
}

Json writeWarReport(const WarMatch& match, const WarSides& sides, const Tables& tables, Random random) {
    WarTeams teams;
    for (const size_t side : {0, 1})
        for (const WarDefender& defender : sides[side]) teams[side].push_back(defender.player);
    std::vector<Json> duels;
    fightFormation(sides, tables, random, [&duels](Fight& duel) { duels.push_back(writeFightReport(duel)); });
    return writeWarReport(match, teams, std::move(duels));
}
