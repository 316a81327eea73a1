#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Texts counted and cut by characters. A character's width comes from its first byte; one that is cut off at
// the end of the text still counts.
namespace UTF8 {

int len(std::string_view text);
// `count` characters from number `first` on, the first being 1; -1 means up to the end.
std::string sub(std::string_view text, int first = 1, int count = -1);
// Takes the next character off the front of the text. Broken bytes give the replacement sign U+FFFD.
char32_t next(std::string_view& text);
void append(std::string& text, char32_t character);

}  // namespace UTF8
