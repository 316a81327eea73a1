#pragma once

#include <string>

// Older programs kept the files of all worlds in one folder, which is now that of the player's own. Gives
// each world its own.
void sortOldFiles(const std::string& folder);
