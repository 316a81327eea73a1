#pragma once

#include "data/party_records.hpp"

// A guild as the world keeps it. What a member has done for it stands with the member.
struct Party {
    PartyRecord record;
    std::vector<int> members;  // the players' numbers
    std::vector<PartyApplication> applications;
    std::vector<Peach> peachs;
    Seconds founded = 0;
    int today = 0;      // the date that the prestige "won today" belongs to
    Seconds lived = 0;  // until when its residents have lived
    Seconds asked = 0;  // when one of them has asked to join

    static void fields(auto&& field) {
        field("record", &Party::record);
        field("members", &Party::members);
        field("applications", &Party::applications);
        field("peachs", &Party::peachs);
        field("founded", &Party::founded);
        field("today", &Party::today);
        field("lived", &Party::lived);
        field("asked", &Party::asked);
    }
};
