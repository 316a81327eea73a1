#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace StringUtils {

// All pieces between the separators, empty ones included.
std::vector<std::string> split(std::string_view text, std::string_view separator);
// Without white space at either end.
std::string trim(std::string_view text);
// With small letters, as far as English has them.
std::string lower(std::string text);
// The whole text as a number; a decimal point and an exponent are allowed, blanks around it too.
std::optional<double> number(std::string_view text);
// The whole part, held within the range of int; 0 for what is no number.
int toInt(double number);
// A number as players and peers read it: at most 14 significant digits, no trailing zeros.
std::string text(double number);

// One entry of a joined text such as "10019_1|10302_5".
struct ItemAmount {
    int itemId = 0;
    double amount = 0;
};
std::vector<ItemAmount> parseItemStr(std::string_view text);

}  // namespace StringUtils
