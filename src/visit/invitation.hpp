#pragma once

#include "core/json.hpp"

class Model;
struct OtherPlayer;

// What an invitation may have led to: praise, or opening a box. The message names the invitation, if any.
Json messageTo(const OtherPlayer& player);
// It was done: the invitation leaves the inbox.
void dropInvitation(Model& model, const std::string& msgId);
