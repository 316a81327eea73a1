#pragma once

#include <string>

#include "core/json.hpp"
#include "data/message_kinds.hpp"

class Model;
struct OtherPlayer;

// What an invitation may have led to: praise, or opening a box. The message names the invitation, if any.
Json messageTo(const OtherPlayer& player);
// What that player has asked for is done, or can't be any more: his invitation leaves the inbox, if there is
// one.
bool dropInvitation(Model& model, const std::string& playerId, Invitation kind);
