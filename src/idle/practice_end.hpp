#pragma once

#include <optional>

#include "data/person.hpp"
#include "shell/session.hpp"

// Ends the player's practice, also before its time, and shows what it has brought. `ended` comes first: the
// screen that asked leaves.
void endPractice(Session& session, std::function<void()> ended, const Life& owner);

// With whom he practised last; this device remembers it.
std::optional<Person> readLastPartner(const Session& session);
