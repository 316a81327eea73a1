#include <gmock/gmock.h>

#include "server/messages.hpp"
#include "server/server_test.hpp"

TEST_F(ServerTest, ResidentsDoWhatTheyAreAskedForWithinAMinute) {
    const auto player = client("77", "云中客");
    std::vector<std::string> friends;
    server->change([&](World& world) {
        for (const auto& [id, bond] : world.player("77b").friends.all())
            friends.push_back(world.look(int(id))->data.playerId);
    });
    const auto helpers = [&] { return player->call(Cmd::EQUIP_MAKE_VIEW)["helpPlayers"].size(); };
    const auto likes = [&] { return player->call(Cmd::GET_LIKE, {{"time", 0}})["likes"].size(); };
    player->call(Cmd::EQUIP_MAKE_INVITE, {{"otherIds", friends}});
    EXPECT_EQ(helpers(), 0u);
    advance(60);
    EXPECT_GT(helpers(), 0u);
    for (int i = 0; i < 20; ++i) {
        player->call(Cmd::INVITE_LIKE, {{"otherIds", friends}});
        advance(60);
    }
    EXPECT_GT(likes(), 0u);
    EXPECT_LE(likes(), friends.size());  // each once a day
}

TEST_F(ServerTest, ResidentsAskAFriendNowAndThen) {
    const auto player = client("77", "云中客");
    const auto invitations = [&] {
        const Json found = player->call(Cmd::GET_FEED_MEG, {{"typeId", 6}, {"time", 0}})["msgs"];
        return int(found.size());
    };
    const int welcome = invitations();
    int most = 0;
    for (int day = 1; day <= 20; ++day) {
        server->change([](World& world) {
            Player& self = world.player("77b");
            for (const auto& [id, message] : std::map(self.invites.all())) self.invites.remove(id);
        });
        advance(86400);
        most = std::max(most, invitations());
    }
    EXPECT_EQ(welcome, 3);
    EXPECT_GT(most, 0);
    EXPECT_LE(most, 3);
}
