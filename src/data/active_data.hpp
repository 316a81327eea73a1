#pragma once

#include <vector>

#include "core/time_utils.hpp"

struct ActiveRow;

// What the server runs for a while.
enum class ServerActive {
    recharge = 11,
    exchange = 13,
    childrensDay = 14,
    spotter = 15,
    pveExeDouble = 19,
    pveMoneyDouble = 20,
    bossExeDouble = 21,
    bossMoneyDouble = 22,
    mineGoldHalf = 23,
    petProbabilityAdd = 24,
    bubble = 25,
};

struct ActiveEntry {
    int id = 0;  // a ServerActive or the type of a row of ConfigActive
    Seconds startTime = 0;
    Seconds endTime = 0;

    static void fields(auto&& field) {
        field("id", &ActiveEntry::id);
        field("startTime", &ActiveEntry::startTime);
        field("endTime", &ActiveEntry::endTime);
    }
};

// How many of a race's packs are gone, for the whole world.
struct GiftCount {
    int id = 0;  // the pack's gift number
    int num = 0;

    static void fields(auto&& field) {
        field("id", &GiftCount::id);
        field("num", &GiftCount::num);
    }
};

// What the server runs now; a client knows it from the last heartbeat.
struct ActiveData {
    std::vector<ActiveEntry> activeList;

    const ActiveEntry* getServerActiveByType(int type) const;
    bool isActiveInTime(int type, Seconds now) const;
    bool isActiveInTime(ServerActive active, Seconds now) const { return isActiveInTime(int(active), now); }
    // Whether an activity of the table runs, for client and server alike.
    bool isRunning(const ActiveRow& activity, Seconds now) const;
};
