#pragma once

#include <string>
#include <vector>

#include "data/cached_list.hpp"
#include "data/person.hpp"
#include "data/server_clock.hpp"

// Friends and everybody else whom the social screens list.
class FriendData {
public:
    FriendData(const PlayerFiles& files, const ServerClock& clock);

    std::vector<Person> friendData;  // the highest level first, then those who like the player, too
    Seconds friendUpdateTime = 0;    // of the last whole list
    CachedList<Person> friendRequestData;
    std::vector<Person> friendRecommendData;
    std::vector<Person> friendNearbyData;
    CachedList<Person> friendLatelyData;  // recent contacts, newest first
    std::vector<Person> sealData;         // candidates for a seal, and for a servant
    std::vector<Person> slaveData;
    CachedList<Person> praiseData;  // who praised the player, newest first
    std::int64_t oldTimePraise = 0;

    void formatFriendData(const Json& friends);
    void formatFriendRequestData(const Json& requests);
    // It is answered, wherever that was done.
    void forgetRequest(const std::string& playerId);
    void addFriend(const Json& person);
    void deleteFriend(const std::string& playerId);
    void insertFriendLatelyData(Person person);
    void formatPraiseData(const Json& likes, std::int64_t time);

    void read();

private:
    void sortFriends();

    const ServerClock& clock;
};
