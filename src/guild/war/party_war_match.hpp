#pragma once

#include "data/party_war_records.hpp"
#include "engine/scene/node.hpp"

class Session;

// A guild's portrait, that of its leader. A tap opens the guild's card.
void showGuildPortrait(Session& session, Node& portrait, const WarGuild& guild);
// Fills the fragment "war_match". The player's own guild may be wanted on the left.
void showWarMatch(Session& session, Node& row, const WarMatch& match, bool ownFirst);
