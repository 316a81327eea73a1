#include "net/cmd/friends.hpp"
#include "net/cmd/home.hpp"
#include "server/party_life.hpp"
#include "server/server_tables.hpp"
#include "server/server_test.hpp"

TEST_F(ServerTest, ResidentsWhoComeLaterMakeRoomForPlayers) {
    client("77", "楚星野");  // as one of them would be called
    server->change([](World& world) {
        const DiscipleRow* row = world.rules.disciple.getVarById(101);
        ASSERT_TRUE(row);
        EXPECT_EQ(createResident(world, *row)->data.name, "楚星野君");
        EXPECT_EQ(createResident(world, *row), nullptr);
        world.player("npc37").data.name = "豆蔻";  // as he was called in older worlds
    });
    advance(86400);
    server->change([](World& world) {
        EXPECT_EQ(world.player("npc37").data.name, "白芷");
        EXPECT_EQ(world.player("npc101").data.name, "楚星野君");
    });
    client("npc9999", "假道人");
    server->change([](World& world) { EXPECT_FALSE(world.look("npc9999b")); });
}

TEST_F(ServerTest, FriendsReturnLikesWhileThePlayerIsAway) {
    server->change(foundResidentParties);
    const auto player = client("77", "云中客");
    std::vector<std::string> friends;
    server->change([&](World& world) {
        for (const Player* resident : world.search({.kind = PlayerSearch::residents}))
            friends.push_back(resident->data.playerId);
    });
    for (const std::string& id : friends) player->call(Cmd::FRIEND_ADD, {{"otherId", id}, {"isOk", 1}});
    const auto likes = [&] { return player->call(Cmd::GET_LIKE, {{"time", 0}})["likes"].size(); };
    advance(86400);
    EXPECT_EQ(likes(), 0u);  // nobody has been liked
    for (const std::string& id : friends) player->call(Cmd::LIKE, {{"otherId", id}});
    const int charm = player->data().glamour;
    for (int day = 0; day < 3; ++day) {
        advance(86400 - 60);
        likes();
    }
    EXPECT_GT(likes(), friends.size() / 3);
    EXPECT_LE(likes(), 3 * friends.size());  // each once a day
    EXPECT_EQ(player->data().glamour, charm + int(likes()));
}

TEST_F(ServerTest, ANewPlayerFindsAsMuchCompanyAmongManyOthers) {
    const auto company = [this](const std::string& account) {
        const auto player = client(account, "客" + account);
        size_t found = 0;
        server->change([&](World& world) {
            const Player& self = world.player(player->data().playerId);
            found = self.friends.all().size() + self.friendRequests.all().size();
        });
        return found;
    };
    const size_t ofTheFirst = company("77");
    server->change([](World& world) {
        for (int i = 0; i < 300; ++i)
            world.create(std::to_string(1000 + i), "仙" + std::to_string(i), 1 + i % 2);
    });
    EXPECT_EQ(company("78"), ofTheFirst);
}

TEST_F(ServerTest, FriendsRiseWithAPlayerAndBeginnersStillHaveEquals) {
    server->change(foundResidentParties);
    std::vector<std::unique_ptr<Client>> players;
    std::map<std::int64_t, PlayerData> known;
    const auto friendLevels = [&] {
        std::vector<int> levels;
        server->change([&](World& world) {
            for (const auto& player : players)
                for (const auto& [id, bond] : world.player(player->data().playerId).friends.all()) {
                    const PlayerData& now = world.player(int(id)).data;
                    const PlayerData before = std::exchange(known[id], now);
                    EXPECT_GE(now.armLevel, before.armLevel);
                    EXPECT_GE(now.glamour, before.glamour);
                    EXPECT_GE(now.vipLevel, before.vipLevel);
                    levels.push_back(now.level);
                }
        });
        return levels;
    };
    for (const std::string account : {"77", "78", "79", "80", "81", "82"})
        players.push_back(client(account, "客" + account));
    EXPECT_THAT(friendLevels(), testing::Each(testing::Le(30)));
    const auto residents = [&] {
        std::map<int, std::pair<int, int>> found;
        server->change([&](World& world) {
            for (const Player* one : world.search({.kind = PlayerSearch::residents, .most = 1000}))
                found[one->data.id] = {one->data.level, one->data.glamour};
        });
        return found;
    };
    const auto young = residents();
    for (int day = 0; day < 21; ++day) {
        server->change([&](World& world) {
            for (const auto& player : players)
                world.player(player->data().playerId).data.level = 10 + 2 * day;
        });
        advance(86400);
        friendLevels();
    }
    const std::vector<int> risen = friendLevels();
    EXPECT_GT(std::ranges::count_if(risen, [](int level) { return level >= 25; }), std::ssize(risen) * 3 / 4);
    EXPECT_THAT(risen, testing::Each(testing::Le(50)));
    server->change([](World& world) {
        EXPECT_GE(world.search({.toLevel = 10, .kind = PlayerSearch::residents}).size(), 12u);
    });
    // The others rise, too, if slowly, and nobody loses what he had.
    while (server->live()) continue;
    std::ptrdiff_t higher = 0;
    for (const auto& [id, now] : residents()) {
        EXPECT_GE(now.first, young.at(id).first);
        EXPECT_GE(now.second, young.at(id).second);
        higher += now.first > young.at(id).first;
    }
    EXPECT_GT(higher, std::ssize(young) / 4);
}
