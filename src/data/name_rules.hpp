#pragma once

#include <string>

// How players may be called and what they may write about themselves, for whoever asks for it and for the
// server.
namespace NameRules {

inline constexpr int shortest = 2, longest = 7;
inline constexpr int longestSign = 36;

// What a player has typed without the blanks, which no name holds.
std::string withoutBlanks(std::string typed);
// The text key of what is wrong with a name, or null. Whether its letters can be written, the fonts know.
const char* problemOf(const std::string& name, bool isReadable);
// Of a fitting length, without letters that nobody sees or that could pass for markup where the name is
// shown.
bool isName(const std::string& name);

}  // namespace NameRules
