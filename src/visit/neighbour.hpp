#pragma once

#include "data/party_records.hpp"
#include "net/player_requests.hpp"

// The homes beside a visited one, as the server numbers them.
enum class Neighbour { before = 1, after };

// The way there. The server knows who comes next; only whoever came from the guild's list goes through that,
// past himself and from its end to its beginning. Nothing when nobody else stands in it.
std::optional<Visit> wayTo(Neighbour neighbour, const OtherPlayer& home, int visitType,
                           const std::vector<PartyMember>& members, const std::string& self);
