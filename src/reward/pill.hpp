#pragma once

#include "shell/session.hpp"

inline constexpr int energyPill = 10033;

// Swallows a pill that brings energy or experience, and tells what it has given; then `taken` runs. Asks
// first when most of it would be lost.
void takePill(Session& session, const Item& pill, std::function<void()> taken, Life owner);
// An energy pill from the bag. False when there is none.
bool takeEnergyPill(Session& session, std::function<void()> taken, Life owner);
