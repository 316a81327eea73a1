#pragma once

#include <string>

#include "sound/master.hpp"

namespace sound {

// The file notes its true length, without which a loop would have a gap.
std::string mp3Of(const Stereo& mix);

}  // namespace sound
