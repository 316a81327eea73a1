#include "core/record_json.hpp"

#include <gtest/gtest.h>

#include <map>
#include <optional>

struct Practice {
    int type = 0;
    double share = 0;
    static void fields(auto&& field) {
        field("type", &Practice::type);
        field("share", &Practice::share);
    }
};

struct Player {
    std::string name;
    int level = 1;
    std::vector<int> skills;
    std::vector<Practice> seats;
    std::map<std::string, int> stages;
    Practice practice;
    std::optional<Practice> seal;
    static void fields(auto&& field) {
        field("name", &Player::name);
        field("level", &Player::level);
        field("skills", &Player::skills);
        field("seats", &Player::seats);
        field("stages", &Player::stages);
        field("practice", &Player::practice);
        field("seal", &Player::seal);
    }
};

TEST(Record, APatchChangesWhatItNames) {
    Player player = recordFrom<Player>(parseJson(R"({"name": "云中鹤", "level": "12", "skills": [1, "2", 3],
        "stages": {"1": 3}, "practice": {"type": 2, "share": 0.5}, "seal": {"type": 4}, "new": [{}]})"));
    EXPECT_EQ(player.level, 12);
    EXPECT_EQ(player.skills, (std::vector{1, 2, 3}));

    readRecord(
        parseJson(R"({"skills": [9], "practice": {"type": 3}, "seats": [{"type": 1}, 5], "seal": null})"),
        player);
    EXPECT_EQ(player.name, "云中鹤");
    EXPECT_EQ(player.skills, std::vector{9});
    EXPECT_EQ(player.practice.type, 3);
    EXPECT_EQ(player.practice.share, 0);
    EXPECT_EQ(player.seats.size(), 2u);
    EXPECT_FALSE(player.seal);

    const Player copy = recordFrom<Player>(writeRecord(player));
    EXPECT_EQ(writeRecord(copy), writeRecord(player));
}

TEST(Record, ValuesOfAWrongKindKeepTheOldOnes) {
    Player player;
    player.skills = {1};
    readRecord(parseJson(R"({"level": [1], "name": {}, "skills": 7, "practice": "x"})"), player);
    EXPECT_EQ(player.level, 1);
    EXPECT_EQ(player.skills, std::vector{1});
    EXPECT_TRUE(parseJson("{\"a\": ").is_null());
    EXPECT_TRUE(parseJson(std::string(100'000, '[')).is_null());
    EXPECT_EQ(writeJson({{"address", "http://a/b"}}), R"({"address":"http://a/b"})");
}
