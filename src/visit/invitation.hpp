#pragma once

#include "core/json.hpp"

class Model;
struct OtherPlayer;

// The message of what an invitation asks for: praise, or opening a box. The invitation that led to this
// player, if any, is answered with it and leaves the inbox.
Json answerInvitation(Model& model, const OtherPlayer& player);
