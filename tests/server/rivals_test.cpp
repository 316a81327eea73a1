#include "config/config_stage.hpp"
#include "net/cmd/arena.hpp"
#include "net/cmd/furnace.hpp"
#include "net/cmd/mine.hpp"
#include "net/cmd/seal.hpp"
#include "server/fights.hpp"
#include "server/party_life.hpp"
#include "server/server_tables.hpp"
#include "server/server_test.hpp"
#include "tools/tables/economy.hpp"

namespace {

// Players as they really are at a level, some of whom neglect their pets, weapon and ornaments.
struct Rivals : ServerTest {
    Rivals() {
        server->change([&](World& world) {
            foundResidentParties(world);
            grown = usualPlayer(world.tables, world.rules, 1, 80);
        });
    }

    std::unique_ptr<Client> player(int level, bool neglects) {
        const std::string account = std::to_string(100 * (1 + neglects) + level);
        auto one = client(account, "客" + account);
        server->change([&](World& world) {
            Player& self = world.player(one->data().playerId);
            const PlayerData& like = grown.at(level);
            for (const auto field :
                 {&PlayerData::level, &PlayerData::realm, &PlayerData::pulseId, &PlayerData::ski})
                self.data.*field = like.*field;
            self.data.armLevel = neglects ? std::max(1, like.armLevel / 2) : like.armLevel;
            self.data.skills = like.skills;
            self.data.money = 1'000'000;
            self.data.gold = 1000;
            for (Item item : like.equipments) {
                item.id = int(world.store.newId());
                item.use = 1;
                if (neglects) item.implv = 0;
                self.items.put(item.id, item);
            }
            for (const auto& [place, pet] : {std::pair(1, like.FRole), {2, like.SRole}}) {
                if (!pet) continue;
                Pet& mine = self.givePet(pet->roleId, pet->grow / (1 + neglects), pet->skills);
                mine.level = pet->level;
                mine.status = place;
                if (!neglects) mine.hp = pet->hp, mine.at = pet->at, mine.sp = pet->sp;
            }
        });
        return one;
    }
    // The chance to beat each one of a list.
    std::vector<double> chances(Client& player, Cmd::Number code, const Json& fields = Json()) {
        const Json shown = player.call(code, fields);
        std::vector<double> all;
        server->change([&](World& world) {
            for (const Json& other : shown["list"])
                all.push_back(chanceToBeat(world, *world.look(player.data().playerId),
                                           *world.look(readText(other, "playerId"))));
        });
        return all;
    }

    std::map<int, PlayerData> grown;
};

TEST_F(Rivals, EverySecondOneCanBeBeaten) {
    for (const bool neglects : {false, true})
        for (const int level : {5, 10, 20, 30, 40, 60, 80}) {
            SCOPED_TRACE(testing::Message() << "level " << level << (neglects ? ", neglects much" : ""));
            const auto one = player(level, neglects);
            const std::vector<double> first = chances(*one, Cmd::JJC_FLUSH, {{"type", 2}});
            ASSERT_EQ(first.size(), 3u);
            EXPECT_GE(first[1], 0.75) << "the first opponent stands in the middle";
            server->change([&](World& world) { world.player(one->data().playerId).data.JWn = 1; });

            const auto share = [&](int times, Cmd::Number code, const Json& fields = Json()) {
                double won = 0, met = 0;
                for (; times > 0; --times)
                    for (const double chance : chances(*one, code, fields)) won += chance, ++met;
                return won / std::max(met, 1.0);
            };
            const auto isFair = testing::AllOf(testing::Gt(0.3), testing::Lt(0.7));
            EXPECT_THAT(share(12, Cmd::JJC_FLUSH, {{"type", 1}}), isFair);
            EXPECT_THAT(share(3, Cmd::GET_SLAVE), isFair);
            if (level < 20) continue;  // few have a mine before
            EXPECT_THAT(share(6, Cmd::COAL_FIND), isFair);
            EXPECT_THAT(share(3, Cmd::OCCUPY_GET), testing::Gt(0.15));
        }
}

}  // namespace
