#pragma once

#include <string>

// For the log: "LIKE", what the code calls the number of a command or of a refusal.
std::string numberName(int number);
