#include "data/party_war_report.hpp"

#include <map>
#include <nlohmann/json.hpp>

#include "core/record_json.hpp"
#include "data/fight/fight_report.hpp"

// How a player is in a round.
enum WarPlayerState { beaten = -1, waits, fights };
constexpr const char* stateLists[] = {"selfStateList", "otherStateList"};

Json writeWarReport(const WarMatch& match, const WarTeams& teams, std::vector<Json> duels) {
    Json players = Json::object(), rounds = Json::array();
    const auto idOf = [&](size_t side, size_t place) { return int(side * teams[0].size() + place) + 1; };
    for (const size_t side : {0, 1})
        for (size_t place = 0; place < teams[side].size(); ++place) {
            const int id = idOf(side, place);
            Json& player = players[std::to_string(id)] = writeRecord(teams[side][place]);
            player.update({{"id", id}, {"isSelf", int(side == 0)}});
        }

    std::array<size_t, 2> fighting{};
    for (Json& duel : duels) {
        Json states;
        for (const size_t side : {0, 1}) {
            for (size_t place = 0; place < teams[side].size(); ++place) {
                const int state = place < fighting[side] ? beaten : place == fighting[side] ? fights : waits;
                states[stateLists[side]].push_back({{"id", idOf(side, place)}, {"state", state}});
            }
            Json& player = players[std::to_string(idOf(side, fighting[side]))];
            const Json& told = member(member(duel, "allPlayerFightMap"), std::to_string(side + 1));
            for (const char* role : {"mainRole", "firstRole", "secondRole"})
                if (const Json& fighter = member(told, role); !fighter.is_null()) player[role] = fighter;
        }
        for (Json& round : duel["fightBoutList"]) {
            round.update(states);
            rounds.push_back(std::move(round));
        }
        ++fighting[readInt(duel, "result") == OWN_SIDE ? 1 : 0];
    }
    return {{"tongId1", match.tong1},
            {"tongId2", match.tong2},
            {"tongName1", match.name1},
            {"tongName2", match.name2},
            {"allPlayerFightMap", std::move(players)},
            {"fightBoutList", std::move(rounds)}};
}

// ---- Reading

// Who isn't beaten yet: first who fights, then who waits.
static std::vector<int> whoIsLeft(const Json& states) {
    std::vector<int> ids;
    for (const Json& player : states)
        if (const int state = readInt(player, "state", beaten); state >= waits)
            ids.insert(state == waits ? ids.end() : ids.begin(), readInt(player, "id"));
    return ids;
}

WarReport::WarReport(const Json& report, const Tables& tables)
    : guilds{readText(report, "tongName1"), readText(report, "tongName2")} {
    std::map<int, const Json*> players;
    for (const Json& player : member(report, "allPlayerFightMap")) {
        players[readInt(player, "id")] = &player;
        ++counts[readInt(player, "isSelf") == 1 ? 0 : 1];
    }

    // A duel lasts as long as the same players are left.
    using Left = std::array<std::vector<int>, 2>;
    std::vector<std::pair<Left, Json>> fought;
    for (const Json& round : member(report, "fightBoutList")) {
        Left left{whoIsLeft(member(round, stateLists[0])), whoIsLeft(member(round, stateLists[1]))};
        if (fought.empty() || fought.back().first != left)
            fought.emplace_back(std::move(left), Json::array());
        fought.back().second.push_back(round);
    }
    for (auto& [left, rounds] : fought) {
        WarDuel& duel = duels.emplace_back();
        Json fighting = Json::object();
        for (const size_t side : {0, 1})
            for (const int id : left[side]) {
                const auto player = players.find(id);
                if (player == players.end()) continue;
                if (duel.left[side].empty()) fighting[std::to_string(side + 1)] = *player->second;
                duel.left[side].push_back(recordFrom<WarPlayer>(*player->second));
            }
        duel.fight = std::make_unique<FightReport>(
            Json{{"allPlayerFightMap", std::move(fighting)}, {"fightBoutList", std::move(rounds)}}, tables);
    }
}

WarDuel* WarReport::nextDuel() {
    if (next == duels.size()) return nullptr;
    WarDuel& duel = duels[next++];
    if (next == 1) return &duel;
    const BattleData& before = duels[next - 2].fight->data;
    for (Fighter& fighter : duel.fight->data.fighters)
        if (const Fighter* same = before.getPlayerById(fighter.id)) {
            fighter.hp = same->hp;
            fighter.anger = same->anger;
        }
    return &duel;
}
