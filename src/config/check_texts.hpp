#pragma once

#include <filesystem>

#include "config/config_language.hpp"

// Holds the text table against the code that uses it: every text that the sources under the folder ask for
// is there, and has as many places as the call fills.
void checkTexts(const ConfigLanguage& texts, const std::filesystem::path& sources, TableFaults& faults);
