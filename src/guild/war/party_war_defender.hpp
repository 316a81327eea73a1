#pragma once

#include "data/party_records.hpp"
#include "engine/armature/armature.hpp"
#include "shell/session.hpp"

// A member of the guild as he stands before his banner.
std::shared_ptr<Armature> makeDefender(Session& session, const PartyMember& member);
