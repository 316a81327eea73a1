#include "net/number_name.hpp"

#include <algorithm>
#include <utility>

static constexpr std::pair<int, const char*> names[] = {
#include "number_names.inc"
};

std::string numberName(int number) {
    const auto named = std::ranges::find(names, number, &std::pair<int, const char*>::first);
    return named == std::end(names) ? std::to_string(number) : named->second;
}
