#include "visit/neighbour.hpp"

std::optional<Visit> wayTo(Neighbour neighbour, const OtherPlayer& home, int visitType,
                           const std::vector<PartyMember>& members, const std::string& self) {
    if (home.partyMemberIndex == 0)
        return Visit{.otherId = home.playerId, .type = visitType, .site = int(neighbour)};
    const int count = int(members.size()), step = neighbour == Neighbour::after ? 1 : -1;
    for (int i = 1; i < count; ++i) {
        const int place = ((home.partyMemberIndex - 1 + i * step) % count + count) % count;
        if (members[size_t(place)].id != self)
            return Visit{.otherId = members[size_t(place)].id, .type = 0, .partyMemberIndex = place + 1};
    }
    return std::nullopt;
}
