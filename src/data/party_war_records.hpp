#pragma once

#include <string>
#include <vector>

// A guild among the 32 of a war, shown by its leader's portrait.
struct WarGuild {
    int id = 0;    // its position in the bracket, from 1
    int rank = 0;  // the stage at which it stopped, 1 for the champion; 0: it is still in the war
    int tongId = 0;
    std::string name;
    int level = 0;
    std::string playerId;
    int img = 0;
    int sex = 0;

    static void fields(auto&& field) {
        field("id", &WarGuild::id);
        field("rank", &WarGuild::rank);
        field("tongId", &WarGuild::tongId);
        field("name", &WarGuild::name);
        field("level", &WarGuild::level);
        field("playerId", &WarGuild::playerId);
        field("img", &WarGuild::img);
        field("sex", &WarGuild::sex);
    }
};

// Two guilds have met: three formations against three.
struct WarMatch {
    std::string fightId;  // see WarMatchId
    int tong1 = 0;
    int tong2 = 0;
    std::string name1;
    std::string name2;
    int level1 = 0;
    int level2 = 0;
    int count1 = 0;  // members who fought
    int count2 = 0;
    std::string playerId1;
    std::string playerId2;
    int img1 = 0;
    int img2 = 0;
    int sex1 = 0;
    int sex2 = 0;
    int winTong = 0;  // 1 or 2, for the match and for each formation
    int win1 = 0;
    int win2 = 0;
    int win3 = 0;

    bool isWonBy(int guild) const { return guild == (winTong == 1 ? tong1 : tong2); }

    static void fields(auto&& field) {
        field("fightId", &WarMatch::fightId);
        field("tong1", &WarMatch::tong1);
        field("tong2", &WarMatch::tong2);
        field("name1", &WarMatch::name1);
        field("name2", &WarMatch::name2);
        field("level1", &WarMatch::level1);
        field("level2", &WarMatch::level2);
        field("count1", &WarMatch::count1);
        field("count2", &WarMatch::count2);
        field("playerId1", &WarMatch::playerId1);
        field("playerId2", &WarMatch::playerId2);
        field("img1", &WarMatch::img1);
        field("img2", &WarMatch::img2);
        field("sex1", &WarMatch::sex1);
        field("sex2", &WarMatch::sex2);
        field("winTong", &WarMatch::winTong);
        field("win1", &WarMatch::win1);
        field("win2", &WarMatch::win2);
        field("win3", &WarMatch::win3);
    }
};

// What a member has done in a match.
struct WarMember {
    int tongId = 0;
    std::string id;  // the player's
    std::string name;
    int sex = 0;
    int img = 0;
    int team = 0;  // the formation he fought in
    int win = 0;   // whom he has beaten

    static void fields(auto&& field) {
        field("tongId", &WarMember::tongId);
        field("id", &WarMember::id);
        field("name", &WarMember::name);
        field("sex", &WarMember::sex);
        field("img", &WarMember::img);
        field("team", &WarMember::team);
        field("win", &WarMember::win);
    }
};
