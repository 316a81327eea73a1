#include "server/by_hand.hpp"

#include <fmt/format.h>

#include "core/record_json.hpp"
#include "core/string_utils.hpp"
#include "server/player.hpp"

std::string changeByHand(Player& player, const std::string& words) {
    const std::vector<std::string> given = StringUtils::split(StringUtils::trim(words), " ");
    const auto number = [&](size_t place, int standIn) {
        return place < given.size() ? StringUtils::toInt(StringUtils::number(given[place]).value_or(standIn))
                                    : standIn;
    };
    const std::string field = given[0] == "vip" ? "vlv" : given[0];
    if (field == "item") {
        player.give(number(1, 0), number(2, 1));
    } else if (field == "pet") {
        player.givePet(number(1, 0), number(2, 60), {});
    } else if (given.size() == 2 && writeRecord(player.data).contains(field)) {
        readRecord(Json{{field, given[1]}}, player.data);
        if (field == "level") player.data.exp = 0;
    } else {
        return fmt::format("\"{}\": neither item, pet nor a field of the player with its value", words);
    }
    return "";
}
