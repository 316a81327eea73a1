#pragma once

#include "shell/session.hpp"

inline constexpr int energyPill = 10033;

// Takes one from the bag and tells what it has given; then `taken` runs. False when the bag has none.
bool takeEnergyPill(Session& session, std::function<void()> taken, Life owner);
