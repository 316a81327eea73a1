#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "config/config_guild.hpp"
#include "data/party_records.hpp"

// What the client knows of guilds: the player's own, its members, who wants to join, and the list of all.
class PartyData {
public:
    // Seconds for which a fetched member list is good.
    static constexpr Seconds membersTime = 1800;

    std::optional<PartyRecord> partyData;
    std::vector<PartyMember> partyMembers;
    Seconds partyMembersReqTime = 0;  // 0: to be fetched again
    std::vector<PartyApplication> partyApplyPlayers;
    std::array<std::vector<PartyEntry>, 2> partyList;  // by sort type, pages appended
    bool showPartyNewApply = false;
    bool partyPeachWaterNoTips = false;  // paid actions that need no more asking
    bool partyPeachPickNoTips = false;

    // The leader first, then by rank, level and contribution.
    void partySortMembers();
    void partyListReset() { partyList = {}; }
    bool needsMembers(Seconds now) const { return now - partyMembersReqTime >= membersTime; }
    // Forgets the player's guild.
    void clear();
};

int getPartyMaxMemberCount(int tongLevel, const ConfigTongLevel& levels);
