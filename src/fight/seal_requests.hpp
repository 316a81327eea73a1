#pragma once

#include "data/person.hpp"
#include "shell/session.hpp"

// Fights over seals. The player hears how each has ended; `won` runs when he has won and the screen below is
// back.

// Asks, and seals another player. Site 0 takes the first free seat of the altar.
void sealReq(Session& session, const Person& other, int site, std::function<void()> won, const Life& owner);
// Breaks the seal on the player himself.
void sealResistReq(Session& session, std::function<void()> won, const Life& owner);
// Asks, and frees somebody from the one who has sealed him.
void sealSaveReq(Session& session, const Person& sealed, std::function<void()> won, const Life& owner);
