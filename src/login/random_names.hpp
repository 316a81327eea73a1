#pragma once

#include <string>

#include "core/random.hpp"

// A surname and a given name, for a GameConst::Sex.
std::string getRandomName(int sex, Random& random);

// For a guest: eight digits.
int getRandomAccount(Random& random);
